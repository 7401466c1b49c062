/*
 * Builds one gear track for each wrestler group out of rows that each describe a tier, then works
 * out the talent and boosts that a gear level brings. ParseRows gathers neighbouring rows into a
 * track and sorts its tiers, and GetTier depends on that order. A wrestler at gear level n has
 * completed the tiers below n and is filling the slots of tier n. GetPower and GetPersistentBoosts
 * both follow this split.
 */
#include "superstars/tables/upgrades/VornGearData.h"

#include "core/params/MiscParams.h"
#include "core/tables/RowReferences.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/WrestlerData.h"

TABLE(VornGearDataDataManager);

namespace {

std::optional<GearBoost> FindBoost(const LoadableData& track, std::string_view boostID) {
    const BoostData* row = FindReferencedRow<BoostDataManager>(track, boostID);
    if (!row) return std::nullopt;
    const BoostItem boost(*row);
    return GearBoost{boost, BuffData(boost)};
}

std::optional<GearSlot> ReadSlot(const LoadableData& track, const JsonObject& row, int index) {
    const auto text = [&](char column) { return QZUtils::LoadString(row, fmt::format("{}{}", column, index), ""); };
    // A slot needs both an item and a boost id. A boost id without a row still leaves a slot, just
    // one with no boost.
    if (text('b').empty() || text('c').empty()) return std::nullopt;
    return GearSlot{ItemDataStrings(track, text('b')), FindBoost(track, text('c')), UnlockCondition(text('d'))};
}

VornGearData ReadTier(const LoadableData& track, const JsonObject& row) {
    VornGearData tier;
    tier.ID = QZUtils::LoadString(row, "ID", "");
    tier.Tier = QZUtils::LoadInt(row, "a0", 0);
    tier.PowerSlot = QZUtils::LoadInt(row, "a1", 0);
    // A row without this column gets 100, so the tier that ends a track has to state a lower
    // value, such as 0, for MaxLevel to hold.
    tier.PowerLevel = QZUtils::LoadInt(row, "a2", 100);
    tier.UpgradeCost = ItemDataStrings(track, QZUtils::LoadString(row, "cost", ""));
    // An absent slot is stored as an empty entry, which keeps each position in line with its bit
    // in FilledGearSlots. BasePower counts such entries too.
    for (int slot = 0; slot < GetGearSlotCount(); ++slot) tier.Slots.push_back(ReadSlot(track, row, slot));
    for (const std::string& boostID : SplitTrimmed(QZUtils::LoadString(row, "e0", ""), ',')) {
        if (std::optional<GearBoost> boost = FindBoost(track, boostID)) tier.BaseBoosts.push_back(std::move(*boost));
    }
    return tier;
}

}  // namespace

int GetGearSlotCount() {
    // The cap at the size of FilledGearSlots keeps every slot index valid for it, even if the
    // parameter is set higher.
    return std::min<int>(MiscParams::VornGearSlotCount(), FilledGearSlots().size());
}

std::string GearSlot::GetGearBoostDescription() const {
    if (boost) return boost->boost.data->GetBoostDescriptionForceUpdate(true);
    const CurrencyData* item = GearCurrency.GetCurrencyData();
    return item ? QelLocalization::Get(item->Description) : "";
}

const GearSlot* VornGearData::GetSlot(int index) const {
    // An index out of range and an empty position both give null.
    return index >= 0 && index < std::ssize(Slots) && Slots[index] ? &*Slots[index] : nullptr;
}

std::string VornGearData::GetGearBenefitDescription(const GearSlot& slot) const {
    return slot.GetGearBoostDescription() + "\\n" + FillText("!!GEAR_TALENT_GAIN", {PowerSlot});
}

const VornGearData* VornGroupGearData::GetTier(int gearLevel) const {
    // The level is a position in the sorted list, not the value of the Tier column: level 1 is the
    // first tier.
    return gearLevel >= 1 && gearLevel <= TierCount() ? &Tiers[gearLevel - 1] : nullptr;
}

int VornGroupGearData::GetPower(int gearLevel, FilledGearSlots filled) const {
    int power = 0;
    // Suppose each tier has 4 slots, PowerSlot 10 and PowerLevel 100. At gear level 3 with two
    // slots filled, the two lower tiers give 140 each and the current one 20, which makes 300. A
    // level past the end of the track still counts all tiers.
    for (int lower = 1; lower < gearLevel && lower <= TierCount(); ++lower) power += GetTier(lower)->BasePower();
    if (const VornGearData* tier = GetTier(gearLevel)) {
        for (size_t slot = 0; slot < tier->Slots.size(); ++slot) power += filled[slot] ? tier->PowerSlot : 0;
    }
    return power;
}

std::vector<const GearBoost*> VornGroupGearData::GetPersistentBoosts(int gearLevel, FilledGearSlots filled) const {
    std::vector<const GearBoost*> boosts;
    if (!GetTier(gearLevel)) return boosts;
    for (int level = 1; level <= gearLevel; ++level) {
        const VornGearData& tier = *GetTier(level);
        const bool isComplete = level < gearLevel;
        for (int index = 0; index < std::ssize(tier.Slots); ++index) {
            const GearSlot* slot = tier.GetSlot(index);
            // The pointers lead into the track itself, so they are valid only while the table
            // stays loaded.
            if (slot && slot->boost && (isComplete || filled[index])) boosts.push_back(&*slot->boost);
        }
        // The current tier gives its filled slots but not its BaseBoosts, which come with the next
        // level.
        if (!isComplete) break;
        for (const GearBoost& boost : tier.BaseBoosts) boosts.push_back(&boost);
    }
    return boosts;
}

VornGearDataDataManager::VornGearDataDataManager() : DataManager("db_VornGear.json") {
    AddDependency(WrestlerDataManager::Instance());
    AddDependency(BoostDataManager::Instance());
}

void VornGearDataDataManager::ParseRows(const JsonArray& jsonRows) {
    VornGroupGearData* track = nullptr;
    ForEachRow(jsonRows, [&](const JsonObject& row) {
        const std::string groupID = QZUtils::LoadString(row, "gid", "");
        // Only neighbouring rows are joined. A group id that returned after another one would
        // start a second track.
        if (!track || track->ID != groupID) {
            std::unique_ptr<VornGroupGearData> next = CreateRow();
            next->ID = groupID;
            // The pointer is taken before the move, because `next` is null afterwards. The track
            // itself stays where it is while its ownership passes on.
            track = next.get();
            AddToDatabase(std::move(next), row);
            FindReferencedRow<SSGroupDataManager>(*track, groupID);
        }
        track->Tiers.push_back(ReadTier(*track, row));
    });
    // The sort is stable, so tiers with the same number keep their order from the file.
    for (const VornGroupGearData* each : GetDatabase())
        std::ranges::stable_sort(Edit(each).Tiers, {}, &VornGearData::Tier);
}
