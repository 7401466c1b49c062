#pragma once

#include <optional>

#include "battle/fight/rules/buffs/BuffData.h"
#include "core/tables/DataManager.h"
#include "inventory/rules/BoostItem.h"
#include "profile/rules/ItemDataStrings.h"
#include "roster/rules/UnlockCondition.h"
#include "superstars/tables/WrestlerStat.h"

/// The number of slots in each tier.
int GetGearSlotCount();

/// A boost that gear gives, with the buff that it makes.
struct GearBoost {
    BoostItem boost;
    BuffData buff;
};

/// A place for one kind of gear in a tier.
struct GearSlot {
    /// The gear item and the amount of it that fills the slot.
    ItemDataStrings GearCurrency;
    /// What the filled slot gives. This is empty when the boost has no row.
    std::optional<GearBoost> boost;
    UnlockCondition Unlock;

    /// The boost in figures, or without one the description of the gear item.
    std::string GetGearBoostDescription() const;
};

/// One tier of a wrestler's gear. When all of its slots are filled, the wrestler can move up to the next.
struct VornGearData {
    std::string ID;
    int Tier = 0;
    /// The talent of each filled slot, and that of completing the tier.
    int PowerSlot = 0;
    int PowerLevel = 0;
    ItemDataStrings UpgradeCost;
    /// There is one entry for each slot position. The last tier of a track has no slots in them.
    std::vector<std::optional<GearSlot>> Slots;
    /// What completing the tier gives.
    std::vector<GearBoost> BaseBoosts;

    /// The talent of the completed tier with all of its slots.
    int BasePower() const { return PowerLevel + PowerSlot * static_cast<int>(Slots.size()); }
    /// Whether this is the tier that ends the track.
    bool MaxLevel() const { return BasePower() < 1; }
    const GearSlot* GetSlot(int index) const;
    /// The slot's description with the talent that it brings.
    std::string GetGearBenefitDescription(const GearSlot& slot) const;
};

/// The gear track of one wrestler. The id is that of the wrestler's group.
class VornGroupGearData : public LoadableData {
public:
    std::vector<VornGearData> Tiers;

    void Populate(const JsonObject&) override {}

    int TierCount() const { return static_cast<int>(Tiers.size()); }
    /// Gear levels count from 1. One outside the track gives null.
    const VornGearData* GetTier(int gearLevel) const;
    /// The talent that the completed tiers and the filled slots bring.
    int GetPower(int gearLevel, FilledGearSlots filled) const;
    /// The boosts of the completed tiers and of the filled slots. A level outside the track has none.
    std::vector<const GearBoost*> GetPersistentBoosts(int gearLevel, FilledGearSlots filled) const;
};

/// Its file has one row for each tier, and the rows of a wrestler follow each other.
class VornGearDataDataManager : public DataManager<VornGearDataDataManager, VornGroupGearData> {
public:
    VornGearDataDataManager();

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
