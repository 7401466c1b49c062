#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class HealthBarScript;
class Image;
class Label;
class StackBubbleSpawner;
class Stars;

// clang-format off
/// Where a wrestler's tile stands. That decides what it shows and what a tap does.
enum class WrestlerTileMode {
    None, RosterMain, CustomMoveButton, PrepScreenWrestlerSelect, OffensiveSS, OffensiveSSWrestlerSelect,
    DefensiveSSWrestlerSelect, MatchMakingDisplayOnly, PostMatchPVP, AddInventory, RosterFullView, RosterInventory,
    RosterInventoryNewSS, RosterInventorySecret, RosterInventoryGreyedout, MapPortrait, MoveMain, FeudOppSelect,
    TrainerBuild, TrainerSelect, TrainerPreview, GetInLoot, PreMatchSelect, PreMatchSelectOpponent, Default
};
// clang-format on
ENUM_NAMES(WrestlerTileMode, None, RosterMain, CustomMoveButton, PrepScreenWrestlerSelect, OffensiveSS,
           OffensiveSSWrestlerSelect, DefensiveSSWrestlerSelect, MatchMakingDisplayOnly, PostMatchPVP, AddInventory,
           RosterFullView, RosterInventory, RosterInventoryNewSS, RosterInventorySecret, RosterInventoryGreyedout,
           MapPortrait, MoveMain, FeudOppSelect, TrainerBuild, TrainerSelect, TrainerPreview, GetInLoot, PreMatchSelect,
           PreMatchSelectOpponent, Default);

/// The value in a tile's foot.
enum class WrestlerSortDisplayType { None, Talent, Level, Class, CollectionID, Skin };

enum class WrestlerDisplayStatus { Normal, Healing, Injured, Empty, Greyedout, InFightCard, FeudOppInjured };

/// A wrestler's portrait in the frame of his rarity: `{"use": "screens/all_wrestler_tile"}`, 144 x 190, which may be
/// given another `box`. A screen sets `TileMode`, calls `Populate`, and then adds its own marks, all of which the next
/// `Populate` takes away. In a mode without a tap of its own, the tap goes to whatever lies around the tile.
class WrestlerTileScript : public Component {
public:
    WrestlerTileMode TileMode = WrestlerTileMode::Default;
    /// It is null on an empty tile.
    WrestlerPtr Wrestler;
    /// The slot that a tile of the mode `OffensiveSS` stands for.
    int Slot = 0;
    /// The gacha event to which a tile of the mode `GetInLoot` leads.
    std::string GachaIDToJump;
    /// Hears the taps in the roster's modes, `FeudOppSelect` and the two pre-match modes.
    Callback<Ref<WrestlerTileScript>> OnClickCallback;

    void Describe(Fields& f) override;
    void OnFrame() override;

    void Populate(WrestlerPtr wrestler);
    WrestlerDisplayStatus GetStatus() const { return status; }

    /// Unlocking a wrestler who is in a fight card shows his health in place of the card's badge, if he is hurt.
    void SetLockStatus(bool lock);
    bool IsLocked() const { return isLocked; }
    /// Darkens the portrait without a padlock, and without locking the tile.
    void SetDarkenedFilter(bool active);
    /// Both show the selection frame if the wrestler's form has such an id, and tell whether it has.
    bool SetSelected(std::string_view wrestlerId);
    bool SetSelected(std::span<const std::string> wrestlerIds);
    void SetHighlight(bool shown);
    void SetChecked(bool checked);
    void SetPortraitGreyed(bool greyed);
    void SetRarityGroup(bool shown);
    /// Shows or hides the value in the foot.
    void SetTalentGroup(bool shown);
    void OverrideTalent(int talent);
    void ShowLTBoostIcon(bool shown);
    void SetButtonInteractability(bool interactable);
    /// On a selected tile, lights the class after a second if it beats one of the line-up screen's first two opponents.
    void UpdateRPSFX(bool selected);

    void OnClickPortrait();

private:
    void ClearMarks();
    WrestlerSortDisplayType ChooseSortDisplay() const;
    WrestlerDisplayStatus ChooseStatus() const;
    void ShowFrame();
    void ShowSortValue();
    void ShowStatus();
    void ShowHealth();
    void ShowShards();
    void ShowGearSlots();
    void ShowActionPlate();
    bool CanPromote() const;
    int GetStackCount() const;
    void PickForLineup();
    Routine RevealAdvantage();

    Ref<Image> portrait, border, classIcon, actionPlate;
    Ref<SceneObject> blank, silhouette, classDisc, shade, padlock, fightCardBadge, injury, injuryClock;
    Ref<SceneObject> findMarker, boostIcon, selectedFrame, highlight, checkMark, advantage, gearGroup, lootEdge, haze;
    Ref<SceneObject> upgradeArrow;
    Ref<Stars> stars;
    Ref<Label> value, injuryTime, actionText, shardText;
    Ref<HealthBarScript> healthBar;
    /// The slim bar is that of a wrestler who is owned.
    Ref<Image> shardBar, slimShardBar;
    std::vector<Ref<Image>> gearSlots;
    Ref<StackBubbleSpawner> stackCount;
    Color inkText, paperText, gearFilledColor, gearReadyColor, gearOpenColor;

    WrestlerSortDisplayType sortDisplay = WrestlerSortDisplayType::Talent;
    WrestlerDisplayStatus status = WrestlerDisplayStatus::Empty;
    bool isLocked = false;
    bool ignoresFightCard = false;
    /// The server's second for which the health was drawn.
    int64_t healthShownAt = 0;
    RoutineHandle revealingAdvantage;
};
