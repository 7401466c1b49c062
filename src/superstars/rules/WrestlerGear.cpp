#include "superstars/rules/WrestlerGear.h"

#include "profile/tables/RecipeData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

int CountSlots(const WrestlerItem& wrestler, GearSlotState state) {
    int count = 0;
    for (int slot = 0; slot < GetGearSlotCount(); ++slot)
        count += WrestlerGear::GetGearSlotState(wrestler, slot) == state;
    return count;
}

}  // namespace

const VornGroupGearData* WrestlerGear::GetTrack(const WrestlerItem& wrestler) {
    return VornGearDataDataManager::Instance().GetData(wrestler.Form->SSGroupID, AllowNull);
}

const VornGearData* WrestlerGear::GetTier(const WrestlerItem& wrestler) {
    const VornGroupGearData* track = GetTrack(wrestler);
    return track ? track->GetTier(wrestler.GearLevel) : nullptr;
}

GearSlotState WrestlerGear::GetGearSlotState(const WrestlerItem& wrestler, int slotIndex) {
    using enum GearSlotState;
    if (slotIndex < 0 || slotIndex >= GetGearSlotCount()) return GEAR_FIND;
    if (wrestler.GearSlotState[slotIndex]) return GEAR_EQUIPPED;
    const VornGearData* tier = GetTier(wrestler);
    if (!tier) return GEAR_FIND;
    const GearSlot* slot = tier->GetSlot(slotIndex);
    if (!slot) return GEAR_EQUIPPED;

    const bool isUnlocked = IsSlotUnlocked(wrestler, slotIndex);
    const auto held = [&](std::string_view currencyID) { return wrestler.Owner().GetCurrencyAmount(currencyID); };
    const ItemDataStrings& item = slot->GearCurrency;
    if (held(item.CurrencyID) >= item.CurrencyAmount) return isUnlocked ? GEAR_EQUIP : GEAR_LOCKED_EQUIP;
    if (RecipeDataManager::Instance().CanCraftNow(item.CurrencyID, held))
        return isUnlocked ? GEAR_CRAFT : GEAR_LOCKED_CRAFT;
    return isUnlocked ? GEAR_FIND : GEAR_LOCKED_FIND;
}

bool WrestlerGear::IsSlotUnlocked(const WrestlerItem& wrestler, int slotIndex) {
    const VornGearData* tier = GetTier(wrestler);
    const GearSlot* slot = tier && !tier->MaxLevel() ? tier->GetSlot(slotIndex) : nullptr;
    return !slot || slot->Unlock.IsUnlocked(wrestler.GetUnlockSubject());
}

int WrestlerGear::GetEquippableGearCount(const WrestlerItem& wrestler) {
    return CountSlots(wrestler, GearSlotState::GEAR_EQUIP);
}

bool WrestlerGear::CanUpgradeGear(const WrestlerItem& wrestler) {
    // A slot that the tier does not have counts as equipped.
    return GetTier(wrestler) && !IsGearAtMaxLevel(wrestler) &&
           CountSlots(wrestler, GearSlotState::GEAR_EQUIPPED) == GetGearSlotCount();
}

bool WrestlerGear::IsGearAtMaxLevel(const WrestlerItem& wrestler) {
    const VornGroupGearData* track = GetTrack(wrestler);
    return !track || wrestler.GearLevel >= track->TierCount();
}

int WrestlerGear::GetGearStackCount(const WrestlerItem& wrestler) {
    return GetEquippableGearCount(wrestler) + CountSlots(wrestler, GearSlotState::GEAR_CRAFT) +
           (CanUpgradeGear(wrestler) ? 1 : 0);
}
