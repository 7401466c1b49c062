#pragma once

#include "roster/tiles/moves/MoveTileScript.h"
#include "ui/framework/overlays/UIToolTipController.h"

class CombatantBuffs;

/// One move of a list.
struct MoveTileCell {
    WrestlerPtr wrestler;
    AbilityPtr ability;
    bool unlocked = true;
    /// The name is followed by the move's highest level.
    bool showMaxLevel = false;
    /// The rarity that unlocks a locked move.
    int ability_unlock_level = 5;
    Callback<const MoveTileCell&> onClick = {};
};

/// A row with a move's card, name, description and progress. It stretches over its list and is as high as its text:
/// "screens/frontEnd_tile_move".
class MoveInfoTileScript : public Component {
public:
    /// The move is shown as equipped, whether it is or not.
    bool EquipOverride = false;
    Ref<MoveTileScript> MoveTile;
    Ref<Label> MoveDescription;

    void Describe(Fields& f) override;

    /// With `iconOnly` the card shows neither level nor cost.
    void Populate(const MoveTileCell& newCell, bool showUpgradeReady = true, bool iconOnly = false);

    void OnButtonClick();

private:
    void ShowUnlocked();
    void ShowLocked();

    Ref<Label> MoveName;
    Ref<Image> UpgradeProgress;
    Ref<SceneObject> equippedMark;
    Color GreyedOutColor;
    MoveTileCell cell;
};

/// One line of a tip that lists a wrestler's moves: "screens/frontEnd_moves_tooltip_item". It stretches, and is as
/// high as its text.
class MovesTooltipItemScript : public Component {
public:
    Ref<MoveTileScript> card;

    void Describe(Fields& f) override;
    void Populate(AbilityPtr move, bool isPassive, const CombatantBuffs* inBattle = nullptr);

private:
    Ref<Image> PassiveIcon;
    Ref<Label> title, val_Desc;
};

/// A panel with the current wrestler's power on the board. It follows the event "CHAR_SELECT". As a tip it shows that
/// of its "wrestler".
class AbilityDescription : public Component, public UIToolTipScreen {
public:
    void Describe(Fields& f) override;
    void Populate(const ScreenInfo& info) override;
    void OnCreate() override;
    void OnFirstFrame() override { Refresh(); }
    void Refresh();

private:
    Ref<Label> nameText, descText;
    Ref<Image> powerIcon;
    /// Empty for the current one.
    WrestlerPtr wrestler;
};
