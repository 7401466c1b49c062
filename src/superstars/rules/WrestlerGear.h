#pragma once

class VornGroupGearData;
class WrestlerItem;
struct VornGearData;

/// What the player can do about a gear slot. A locked state is the same as the plain one, with the slot's
/// condition not met.
enum class GearSlotState {
    GEAR_EQUIP,
    GEAR_FIND,
    GEAR_CRAFT,
    GEAR_LOCKED_EQUIP,
    GEAR_LOCKED_FIND,
    GEAR_LOCKED_CRAFT,
    GEAR_EQUIPPED,
};

/// Where a wrestler stands on the gear track, and what the owner's items allow there.
namespace WrestlerGear {

/// This is null for a wrestler whose group has no gear.
const VornGroupGearData* GetTrack(const WrestlerItem& wrestler);
/// The tier that the wrestler works on, or null.
const VornGearData* GetTier(const WrestlerItem& wrestler);

GearSlotState GetGearSlotState(const WrestlerItem& wrestler, int slotIndex);
bool IsSlotUnlocked(const WrestlerItem& wrestler, int slotIndex);
/// The number of slots that could be filled right now.
int GetEquippableGearCount(const WrestlerItem& wrestler);
/// Whether all slots are filled and another tier follows.
bool CanUpgradeGear(const WrestlerItem& wrestler);
bool IsGearAtMaxLevel(const WrestlerItem& wrestler);
/// The number on the gear badge: slots that can be filled or crafted, and one for a tier that is complete.
int GetGearStackCount(const WrestlerItem& wrestler);

}  // namespace WrestlerGear
