#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"
#include "modes/pve/rules/CircuitTileCell.h"

class Button;
class Countdown;
class Image;
class Label;
class LayoutElement;
class LeaguePostcard;
class UITweenController;

/// The base of all that the mode select screen lists: books, events and fight cards.
class ModeSelectPVETile : public Component {
public:
    /// The screen brings a tile into view when it raises this.
    Event<Ref<ModeSelectPVETile>> OnClickEvent;

    /// For a book, one of its leagues.
    virtual const LeagueData* GetLeague() const = 0;
    /// Does what a tap does.
    virtual void OnClickTile() = 0;
};

/// One league of a book that is unfolded. A tap opens its map.
class PVEChapterTileScript : public Component {
public:
    const LeagueData* league = nullptr;

    void Describe(Fields& f) override;

    /// The league that is to be played next wears the gold plate.
    void Populate(const LeagueData& shown, StarProgress progress, bool isNext);
    void SetLocked(bool locked);
    void OnClickTile();
    void PlayIntro();
    /// Shakes the lock off.
    Routine PlayUnlockTween();
    /// Stamps the tile with the name of the difficulty that has opened.
    Routine PlayUnlockHardTween(int difficulty);

private:
    std::string GetLockedReason() const;
    void FireUnlockVFX();

    Ref<Button> button;
    Ref<LeaguePostcard> postcard;
    Ref<Label> chapterNameText, recPowerText, progressText, lockedReasonText, hardStampText;
    Ref<Image> progressBar;
    Ref<SceneObject> unlockedGroupObj, lockedGroupObj, nextMark;
    Ref<UITweenController> introTween, rattleTween, unlockTween, unlockHardTween;
    TemplateRef<> unlockVFXTemplate;
    bool isNext = false;
};

/// A book, or a limited-time league outside any book. A tap unfolds a book into its chapters.
class PVEEventTileScript : public ModeSelectPVETile {
public:
    void Describe(Fields& f) override;
    void OnDisable() override;

    /// Shows the cell at the player's selected difficulty, folded.
    void Populate(const CircuitTileCell& cell);
    const LeagueData* GetLeague() const override { return tileData.League; }
    void OnClickTile() override;

    /// Whether that is the id of its book or of one of its leagues.
    bool Holds(std::string_view id) const;
    /// A locked book has no chapters.
    Ref<PVEChapterTileScript> GetChapter(std::string_view leagueId) const;

    bool IsLocked() const;
    void SetLocked(bool locked);
    /// Shakes the lock off.
    Routine PlayUnlockTween();

    bool IsExpanded() const { return isExpanded; }
    bool IsTweening() const { return activeTween.IsActive(); }
    /// A tile that is locked, or is still folding or unfolding, refuses.
    void SetExpandCollapse(bool toExpand);

private:
    void ShowTexts(int difficulty);
    void ShowTimer();
    void BuildChapters(const CircuitProgressInfo& info, int difficulty);
    Routine Unfold(bool toExpand);
    /// At 0 the tile is folded, and at 1 it shows all chapters.
    void SetUnfolded(float fraction);

    Ref<Button> button;
    Ref<LeaguePostcard> postcard;
    Ref<Label> eventNameText, eventDescText, powerText, progressText, hardModeText, lockedText;
    Ref<Countdown> timerText;
    std::vector<Ref<Image>> featuredItems;
    Ref<SceneObject> eventKind, hardModeBadge, timerGroup, lockedGroup, progressGroup, newBadgeObj, chapterGroup;
    /// The lock takes their place.
    std::vector<Ref<SceneObject>> details;
    Ref<LayoutElement> chapterRoom;
    TemplateRef<PVEChapterTileScript> chapterTileTemplate;
    /// The room that one chapter takes, with the gap above it.
    float chapterHeight = 0;
    float ExpandTime = 0.1f;
    AudioClip ExpandSound, CollapseSound;
    Ref<UITweenController> rattleTween, unlockTween;
    TemplateRef<> unlockVFXTemplate;

    CircuitTileCell tileData;
    std::vector<Ref<PVEChapterTileScript>> chapters;
    RoutineHandle activeTween;
    bool isExpanded = false;
    bool isEnded = false;
};
