#pragma once

#include <string>
#include <vector>

#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"
#include "roster/screens/WrestlerTab.h"
#include "superstars/rules/WrestlerMoves.h"

class AbilityUpgradeCostData;
class Image;
class Label;
class MoveTileScript;
class NeededItemTile;
class PricePlate;
class Stars;
class UITweenController;

/// A move's card on the shelf of the moves tab.
class RosterMovesTileScript : public Component {
public:
    AbilityPtr mAbility;
    /// The rarity that brings a move which the wrestler does not know yet, or else 0.
    int unlockRarity = 0;
    Ref<MoveTileScript> card;
    /// It marks the equipped moves while the player chooses the one to replace.
    Ref<SceneObject> replaceMark;
    Ref<UITweenController> pullDownTween, pushUpTween;

    void Describe(Fields& f) override;
    void Populate(const WrestlerPtr& wrestler, AbilityPtr move, int rarityToUnlock);
};

/// The hub's moves tab. It describes the selected move, sells its next level, and puts it in place of an equipped one.
class RosterSuperstarMovesController : public WrestlerTab {
public:
    /// The equipped moves in slot order, and those followed by all others.
    std::vector<Ref<RosterMovesTileScript>> moveTileList;
    std::vector<Ref<RosterMovesTileScript>> allMoveTiles;

    void Describe(Fields& f) override;

private:
    void OnWrestlerChosen() override { selectedMoveId.clear(); }
    void Refresh() override;
    Ref<RosterMovesTileScript> FindTile(std::string_view moveId) const;
    RosterMovesTileScript& GetSelected() const { return *FindTile(selectedMoveId); }
    const AbilityUpgradeCostData* GetSelectedCost() const;

    void ShowSelected();
    void ShowUpgrade(const AbilityUpgradeCostData& cost);
    void PackTokens();
    std::string DescribeRequirements(const AbilityUpgradeCostData& cost) const;
    void ShowButtons();

    void OnClickRosterMoveTile(Ref<RosterMovesTileScript> tile);
    void OnClickManage();
    void OnClickPower();
    void OnClickEquipMove();
    void OnClickCancelEquipMove() { SetSwapping(false); }
    void SetSwapping(bool isOn);
    Routine SwapMove(AbilityPtr replaced);

    void OnClickUpgradeMove();
    void OnUpgradeRefused();
    void OnClickGetMore();
    Routine UpgradeMove();
    Routine UpgradeMoveSequence();

    TemplateRef<RosterMovesTileScript> moveTileTemplate;
    TemplateRef<NeededItemTile> tokenTemplate;
    Ref<SceneObject> equippedMovesGrid, otherMovesGrid, otherMovesRoot, tokenGrid;
    /// One of these is shown below the selected move's description.
    Ref<SceneObject> upgradeMoveBlock, moveMaxedOutBlock, lockedBlock, swapBlock;
    Ref<Label> selectedMoveName, selectedMoveDesc, nextLevel, damageGain, talentGain, requirements;
    Ref<Image> moveIcon, moveRays, powerIcon;
    Ref<Stars> unlockStars;
    Ref<SceneObject> equipButton, cancelButton, getMoreButton, powerButton;
    Ref<PricePlate> upgradeButton;
    AudioClip lockedSound;

    std::string selectedMoveId;
    /// The player is choosing the equipped move that the selected one replaces.
    bool isSwapping = false;
};
