#pragma once

#include <optional>
#include <vector>

#include "engine/base/Color.h"
#include "roster/screens/WrestlerTab.h"
#include "superstars/rules/WrestlerGear.h"

class Image;
class Label;
class UITweenController;

/// One slot of a gear tier: its item, and what the player can do about it. A tap opens the item's popup.
class RosterSuperstarGearSlotController : public Component {
public:
    GearSlotState State = GearSlotState::GEAR_FIND;

    void Describe(Fields& f) override;
    void Init(const WrestlerPtr& owner, int slotIndex);

private:
    void OnClickSlot();

    Ref<Image> ground;
    Ref<Image> itemImage;
    Ref<Image> mark;
    Ref<Label> caption;
    Color darkCaption, lightCaption;
    Ref<UITweenController> filledTween;

    WrestlerPtr wrestler;
    int index = 0;
};

/// The hub's gear tab: the slots of the wrestler's tier, and the way to the next tier once they are filled.
class RosterSuperstarGearController : public WrestlerTab {
public:
    /// The slots of the last tier, and those that a tier leaves out, are switched off.
    std::vector<Ref<RosterSuperstarGearSlotController>> SlotController;

    void Describe(Fields& f) override;
    void OnFocus() override;

private:
    void OnWrestlerChosen() override { levelAtPopup.reset(); }
    void Refresh() override;
    void OnClickUpgrade();
    void PlayUpgradeSequence(const VornGearData& completed);

    Ref<SceneObject> slotGrid;
    // One of these takes the place of the slots on the last tier, and for a wrestler without any gear.
    Ref<SceneObject> maxNotice, noGearNotice;
    Ref<SceneObject> tierPanel;
    Ref<Label> textGearLevel;
    Ref<Label> textProgress;
    Ref<SceneObject> goUpgradeButton;
    Ref<Label> textNextLevel;
    Ref<UITweenController> upgradeOutroTween;

    /// The gear level at which the level-up popup was opened, until the tab has the focus again.
    std::optional<int> levelAtPopup;
    bool isUpgradeSequenceShown = false;
};
