#include "roster/screens/gear/RosterSuperstarGearController.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/InventoryItem.h"
#include "services/segmentation/SegmentationEvents.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/upgrades/VornGearData.h"
#include "tutorial/TutorialTargets.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

struct SlotLook {
    const char* ground;
    const char* mark;
    /// A locked slot has none: it names its condition.
    const char* caption;
};

SlotLook GetLook(GearSlotState state) {
    switch (state) {
    case GearSlotState::GEAR_EQUIP: return {"shapes/plate-gold", "icons/plus", "!!BTN_EQUIP"};
    case GearSlotState::GEAR_CRAFT: return {"shapes/plate-teal", "icons/craft", "!!GEAR_SLOT_LABEL_CRAFT"};
    case GearSlotState::GEAR_FIND: return {"shapes/tile-off", "icons/search", "!!GEAR_SLOT_LABEL_FIND"};
    case GearSlotState::GEAR_EQUIPPED: return {"shapes/plate-paper", "icons/check", "!!BTN_EQUIPPED"};
    default: return {"shapes/tile-off", "icons/lock", nullptr};
    }
}

ScreenInfo MakeRosterSuperstarGearSample() {
    GRResourceData& inventory = MakeSamplePlayer();
    inventory.CurrencyInventory["Gear_Boots_2"] = inventory.CurrencyInventory["Gear_Trunks_2"] = 0;
    inventory.CurrencyInventory["Gear_Trunks_1"] = 0;
    const WrestlerPtr owl = inventory.GetWrestler("CH_owl");
    owl->IsBot = true;
    owl->SetLevel(24);
    owl->GearLevel = 3;
    owl->GearSlotState = 1;
    return ScreenInfo().Add("wrestler", owl);
}

TutorialTargets::Things FindEquippableGear(std::string_view) {
    TutorialTargets::Things slots;
    for (const Ref<RosterSuperstarGearSlotController> slot : FindAll<RosterSuperstarGearSlotController>()) {
        if (slot->State == GearSlotState::GEAR_EQUIP) slots.push_back(slot->GetObject());
    }
    return slots;
}

const TutorialTargetKeywords gearTargets{{"find_equippable_gear", FindEquippableGear}};

}  // namespace

COMPONENT(RosterSuperstarGearSlotController);
SCREEN("frontEnd_roster_gear", RosterSuperstarGearController, MakeRosterSuperstarGearSample);

void RosterSuperstarGearSlotController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ground, itemImage, mark, caption, darkCaption, lightCaption, filledTween);
    ACTIONS(f, OnClickSlot);
}

void RosterSuperstarGearSlotController::Init(const WrestlerPtr& owner, int slotIndex) {
    const bool wasEmpty = owner == wrestler && State != GearSlotState::GEAR_EQUIPPED;
    wrestler = owner;
    index = slotIndex;
    State = WrestlerGear::GetGearSlotState(*wrestler, index);
    const VornGearData* tier = WrestlerGear::GetTier(*wrestler);
    const GearSlot* slot = tier ? tier->GetSlot(index) : nullptr;
    GetObject().SetActive(slot != nullptr);
    if (!slot) return;

    const SlotLook look = GetLook(State);
    ground->SetSprite(Sprite::Load(look.ground));
    mark->SetSprite(Sprite::Load(look.mark));
    caption->SetText(look.caption ? QelLocalization::Get(look.caption) : slot->Unlock.GetConditionText());

    const bool isFilled = State == GearSlotState::GEAR_EQUIPPED;
    const bool isOnLightGround = isFilled || State == GearSlotState::GEAR_EQUIP;
    caption->SetColor(isOnLightGround ? darkCaption : lightCaption);
    const bool isHeld = State == GearSlotState::GEAR_EQUIP || State == GearSlotState::GEAR_LOCKED_EQUIP;
    ItemIcons::LoadItemTextureToImage(itemImage, InventoryItem(slot->GearCurrency.CurrencyID));
    itemImage->SetEffect(isFilled || isHeld ? PictureEffect::None : PictureEffect::Grey);
    if (isFilled && wasEmpty) filledTween->Play();
}

void RosterSuperstarGearSlotController::OnClickSlot() {
    UIManager::Instance()->QueuePush("frontEnd_gear_equip",
                                     ScreenInfo().Add("vorn_item", wrestler).Add("targetIndex", index));
}

void RosterSuperstarGearController::Describe(Fields& f) {
    WrestlerTab::Describe(f);
    FIELDS(f, SlotController, slotGrid, maxNotice, noGearNotice, tierPanel, textGearLevel, textProgress,
           goUpgradeButton, textNextLevel, upgradeOutroTween);
    ACTIONS(f, OnClickUpgrade);
}

void RosterSuperstarGearController::Refresh() {
    int slotCount = 0;
    int filledCount = 0;
    for (int index = 0; index < std::ssize(SlotController); ++index) {
        SlotController[index]->Init(wrestler, index);
        if (!SlotController[index]->GetObject().IsActiveSelf()) continue;
        ++slotCount;
        filledCount += SlotController[index]->State == GearSlotState::GEAR_EQUIPPED;
    }
    PackCards(*slotGrid, 12, 0.5f);

    const bool hasGear = WrestlerGear::GetTrack(*wrestler);
    const VornGearData* tier = WrestlerGear::GetTier(*wrestler);
    const bool isAtEnd = !tier || tier->MaxLevel();
    const bool canUpgrade = WrestlerGear::CanUpgradeGear(*wrestler);
    slotGrid->SetActive(!isAtEnd);
    maxNotice->SetActive(isAtEnd && hasGear);
    noGearNotice->SetActive(!hasGear);
    tierPanel->SetActive(hasGear);
    textGearLevel->SetText(std::to_string(wrestler->GearLevel));
    textProgress->SetText(FillText("!!GEAR_SLOTS_FILLED", {filledCount, slotCount}));
    textProgress->GetObject().SetActive(!isAtEnd && !canUpgrade);
    goUpgradeButton->SetActive(canUpgrade);
    textNextLevel->GetObject().SetActive(canUpgrade);
    if (!canUpgrade) return;

    const int next = wrestler->GearLevel + 1;
    const bool isNextLast = WrestlerGear::GetTrack(*wrestler)->GetTier(next)->MaxLevel();
    textNextLevel->SetText(
        FillText("!!GEAR_NEXT_TIER", {isNextLast ? QelLocalization::Get("!!MAX") : std::to_string(next)}));
}

void RosterSuperstarGearController::OnClickUpgrade() {
    levelAtPopup = wrestler->GearLevel;
    UIManager::Instance()->QueuePush("frontEnd_gear_level_up", ScreenInfo().Add("vorn_item", wrestler));
}

// A level-up brings the focus back twice: from its popup, and from its presentation.
void RosterSuperstarGearController::OnFocus() {
    if (std::exchange(isUpgradeSequenceShown, false)) {
        upgradeOutroTween->Play();
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_gear_level_up");
    }
    const std::optional<int> before = std::exchange(levelAtPopup, {});
    if (before && *before < wrestler->GearLevel)
        PlayUpgradeSequence(*WrestlerGear::GetTrack(*wrestler)->GetTier(*before));
}

void RosterSuperstarGearController::PlayUpgradeSequence(const VornGearData& completed) {
    ScreenInfo info = ScreenInfo().Add("wrestler", wrestler);
    for (int index = 0; index < GetGearSlotCount(); ++index) {
        if (const GearSlot* slot = completed.GetSlot(index))
            info.Add(fmt::format("CURRENCY_ID_{}", index + 1), slot->GearCurrency.CurrencyID);
    }
    isUpgradeSequenceShown = true;
    UIManager::Instance()->QueuePush("frontEnd_upgradeSequence", info);
}
