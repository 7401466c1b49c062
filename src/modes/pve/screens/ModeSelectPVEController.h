#pragma once

#include "engine/templates/TemplateRef.h"
#include "ui/framework/screens/UIScreen.h"

class LeagueData;
class ModeSelectPVETile;
class PVEEventTileScript;
class QuestData;
class ScrollView;
class Toggle;

/// The screen on which a league is chosen: the books of the campaign, or the limited-time events and fight cards. It
/// takes "mode" and "focusLeague". When the player comes back from a map, it presents what a boss has unlocked.
class ModeSelectPVEController : public UIScreen {
public:
    enum class Mode { PVE, LTE };

    /// What the map hands over. An empty id stands for nothing of its kind.
    struct PendingUnlocks {
        std::string bookId = {};
        std::string leagueId = {};
        std::string difficultyLeagueId = {};
        int difficulty = 0;
    };

    /// These are presented the next time that the screen is on top. It need not exist yet.
    static void SetUnlockSequence(PendingUnlocks unlocks);
    /// If the screen is on the stack, it will have that league in view when the player comes back to it.
    static void SetFocusLeague(const LeagueData& league);
    /// Selects the difficulty and opens the league's map.
    static void ProceedToCylinderMap(const LeagueData& league, int difficulty, const QuestData* target = nullptr);

    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    void OnFocus() override;

    /// The tile of a book or of a league, or an empty Ref.
    Ref<PVEEventTileScript> GetEventTile(std::string_view id) const;
    /// Brings that tile into view, and tells whether there is one.
    bool CenteringPanel(std::string_view id);
    /// Brings the league's book into view, and opens its map unless it is locked.
    Routine OpenPVE(const LeagueData* league);
    /// Tells whether there is a tile of that league's card.
    bool EnterFightCard(std::string_view leagueId);

private:
    /// Unlike a change of the difficulty, it may bring the player a message about the events.
    void BeginVisit();
    void Populate();
    void PopulateEventTiles(const std::vector<const LeagueData*>& leagues);
    void PopulateFightCards();
    void SortLTE();
    void OnToggleDifficulty(bool isOn);
    void OnClickTile(Ref<ModeSelectPVETile> tile);

    /// Presents the pending unlocks, or else brings the focused league into view.
    Routine FollowUp(PendingUnlocks unlocks);
    /// With `unfolds`, it also unfolds the tile. It always folds the others.
    Routine FocusingOnTile(Ref<ModeSelectPVETile> tile, bool unfolds);
    Routine ScrollTo(Ref<ModeSelectPVETile> tile);

    Ref<ScrollView> scrollRect;
    Ref<SceneObject> scrollContent, difficultyGroupObj, emptyNotice;
    /// The feud of the factions stands above the events.
    Ref<SceneObject> warGamesTile;
    /// One for each difficulty.
    std::vector<Ref<Toggle>> difficultyToggles;
    TemplateRef<PVEEventTileScript> eventTileTemplate;
    float autoScrollDuration = 0.5f;

    Mode mode = Mode::PVE;
    const LeagueData* focusLeague = nullptr;
    /// Those that are not needed are switched off and kept.
    std::vector<Ref<PVEEventTileScript>> eventTiles;
    std::vector<Ref<ModeSelectPVETile>> fcTiles;
    RoutineHandle focusing;
};
