/*
 * Reads the forms from rows with short column keys and turns the ids in them into pointers to rows
 * of other tables. Populate runs first and hands parts of the row to ReadStats, ReadMoves and
 * ReadPrices. PostLoad then sorts the finished forms by group, and the lookups by group and rarity
 * work on that index. Pointers to other rows may be null, except the group, so the methods check
 * them before use. The talent functions stand apart: they take a rarity and a level and need no
 * form.
 */
#include "superstars/tables/WrestlerData.h"

#include <cmath>

#include "battle/level/rules/tables/PowerData.h"
#include "battle/rules/tables/AbilityData.h"
#include "core/params/MiscParams.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/TextColumns.h"
#include "superstars/tables/looks/SkinVisualData.h"

TABLE(WrestlerDataManager);

namespace {

/// The row of another table that a column names, or null.
template <class Manager>
auto FindNamedRow(const JsonObject& row, std::string_view key) {
    return Manager::Instance().GetData(QZUtils::LoadString(row, key, ""), AllowNull);
}

// A list such as "A:1, B:2" gives two entries. An empty list gives a single entry in soft
// currency, even when that amount is 0.
std::vector<ItemDataStrings> ReadPrice(const WrestlerData& form, std::string_view list, int softCurrency) {
    if (list.empty()) return {ItemDataStrings(form, fmt::format("{}:{}", CurrencyIds::SoftCurrency, softCurrency))};
    std::vector<ItemDataStrings> price;
    for (const std::string& item : SplitTrimmed(list, ',')) price.emplace_back(form, item);
    return price;
}

/// The talent at a level, from the range of a rarity. A rarity without a range takes the nearest.
int GetPower(const std::vector<MinMaxVal>& rangeByRarity, int rarity, int level, int topLevel) {
    // This has to come before the clamp, whose upper end would otherwise be 0 and lie below its
    // lower end of 1. With 5 ranges, rarity 7 takes the fifth and rarity 0 the first.
    if (rangeByRarity.empty()) return 0;
    const MinMaxVal& range = rangeByRarity[std::clamp<int>(rarity, 1, rangeByRarity.size()) - 1];
    // Growth is 0 at level 1 and 1 at the top level: with a top level of 11, level 6 gives 5 / 10
    // = 0.5. The lower bound of 1 keeps a top level of 1 from dividing by zero.
    const float growth = static_cast<float>(level - 1) / static_cast<float>(std::max(topLevel - 1, 1));
    return static_cast<int>(std::lrint(range.GetInterpolatedParamsValue(growth)));
}

}  // namespace

void WrestlerData::Populate(const JsonObject& row) {
    // All forms without a group row share this object. It is static because they keep its address,
    // and it lets Name() and the template methods follow SSGroup without a null check.
    static const SSGroupData noGroup;
    // One index runs through these keys and through Stables, so both must have the same length.
    // The keys jump from a5 to a8 because a7 is the maximum level.
    static constexpr std::array stableKeys = {"a1", "a2", "a3", "a4", "a5", "a8"};

    ID = QZUtils::LoadString(row, "ID", "");
    SSGroupID = QZUtils::LoadString(row, "e8", "");
    SSGroup = FindNamedRow<SSGroupDataManager>(row, "e8");
    if (!SSGroup) SSGroup = &noGroup;
    // Passing the field as its own fallback keeps the default from the header when the column is
    // absent. A column that is present without a number still overwrites it with 0.
    Rarity = LoadIntColumn(row, "a0", Rarity);
    EvoMaxRarity = LoadIntColumn(row, "e5", EvoMaxRarity);
    MaxRarityAfterEvo = LoadIntColumn(row, "e5", MaxRarityAfterEvo);
    EvoParameter = QZUtils::LoadString(row, "e6", "");
    WrestlerSellValue = LoadIntColumn(row, "e7");
    for (size_t slot = 0; slot < Stables.size(); ++slot)
        Stables[slot] = FindNamedRow<EraAndStableDataManager>(row, stableKeys[slot]);
    ReadStats(row);
    ReadMoves(row);
    ReadPrices(row);
}

void WrestlerData::ReadStats(const JsonObject& row) {
    MaxLevel = LoadIntColumn(row, "a7", MaxLevel);
    // The counter runs on across the stats, two columns for each in the order of WrestlerStat: HP
    // has b0 and b1, ATK b2 and b3, and CHT ends at b13. One more stat would run into b14, which
    // is the growth factor.
    int column = 0;
    for (MinMaxVal& range : statRanges.values) {
        range.min = LoadIntColumn(row, fmt::format("b{}", column++));
        range.max = LoadIntColumn(row, fmt::format("b{}", column++));
    }
    GrowthFactor = QZUtils::LoadFloat(row, "b14");
    HpRecoveryRate = QZUtils::LoadFloat(row, "e4");
}

void WrestlerData::ReadMoves(const JsonObject& row) {
    AbilitySlot = LoadIntColumn(row, "b15", AbilitySlot);
    for (int slot = 0; slot < INNATE_PER_WRESTLER; ++slot) {
        InnateCards[slot] = FindNamedRow<AbilityDataManager>(row, fmt::format("c{}", slot));
        // A move without an unlock column is available from level 1. The slot number ties the
        // columns together: c3 names the move that d3 unlocks.
        InnateCardUnlockLevels[slot] = LoadIntColumn(row, fmt::format("d{}", slot), 1);
    }
    PassiveAbility = FindNamedRow<PassiveAbilityDataManager>(row, "e0");
    PassiveAbilityUnlockLevel = LoadIntColumn(row, "e1", PassiveAbilityUnlockLevel);
    // The id is kept as text as well, so it remains known when the power table has no such row and
    // the pointer is null.
    PowerID = QZUtils::LoadString(row, "g0", "");
    MossbedPower = FindNamedRow<PowerDataManager>(row, "g0");
}

void WrestlerData::ReadPrices(const JsonObject& row) {
    ShardType = FindNamedRow<CurrencyDataManager>(row, "f1");
    UnlockShardCost = LoadIntColumn(row, "f2");
    UnlockSCCost = LoadIntColumn(row, "f3");
    PromotionShardCost = LoadIntColumn(row, "f4");
    PromotionSCCost = LoadIntColumn(row, "f5");
    // The plain costs must be read before this, because they stand in for a missing list: 500 in
    // f3 and nothing in f6 make a price of 500 soft currency.
    UnlockCurrency = ReadPrice(*this, QZUtils::LoadString(row, "f6", ""), UnlockSCCost);
    PromoteCurrency = ReadPrice(*this, QZUtils::LoadString(row, "f7", ""), PromotionSCCost);

    // The price is written as "currency:amount". Text that does not split into exactly two parts
    // leaves the currency null and the cost 0. The early return also skips whatever is added below
    // it, so other columns belong above.
    const std::vector<std::string> contractBreak = Split(QZUtils::LoadString(row, "a9", ""), ':');
    if (contractBreak.size() != 2) return;
    ContractBreakCurrency = CurrencyDataManager::Instance().GetData(contractBreak[0], AllowNull);
    ContractBreakCost = QZUtils::ParseInvariant<int>(contractBreak[1]);
}

// A group without a default look, which includes the shared empty group, gives an empty path.
std::string WrestlerData::Template() const {
    const SkinVisualData* look = SSGroup->DefaultSkinData;
    return look ? SSGroup->GetModelPath(*look, look->Template) : "";
}

std::string WrestlerData::EntranceTemplate() const {
    const SkinVisualData* look = SSGroup->DefaultSkinData;
    return look ? SSGroup->GetModelPath(*look, look->EntranceTemplate) : "";
}

// The slots are tried in order and the first membership that stands for a colour decides. Eras,
// tiers and empty slots are passed over. Without such a membership and without a first move the
// result is None.
GemType WrestlerData::GetCharacterClass() const {
    for (const EraAndStableData* membership : Stables) {
        const GemType color = membership ? EraAndStableDataManager::GetGemTypeForClass(membership->ID) : GemType::None;
        if (color != GemType::None) return color;
    }
    return InnateCards[0] ? InnateCards[0]->CostType : GemType::None;
}

// The kind of a membership is told by how its id begins, not by its slot, so a row may fill the
// slots in another order. The comparison is case-sensitive.
const EraAndStableData* WrestlerData::FindMembership(std::string_view prefix) const {
    for (const EraAndStableData* membership : Stables) {
        if (membership && membership->ID.starts_with(prefix)) return membership;
    }
    return nullptr;
}

// This compares the price list alone. UnlockShardCost is a separate condition, which
// CanActivateNow checks.
bool WrestlerData::hasEnoughCurrencyForUnlock(const IWrestlerOwner& player) const {
    return player.CanPay(UnlockCurrency);
}

bool WrestlerData::hasEnoughCurrencyForPromote(const IWrestlerOwner& player) const {
    return player.CanPay(PromoteCurrency);
}

// Populate looks up rows in these six tables and keeps pointers to them. A column that names a row
// of a further table needs its table added here.
WrestlerDataManager::WrestlerDataManager() : DataManager("db_Wrestler.json") {
    AddDependency(AbilityDataManager::Instance());
    AddDependency(PassiveAbilityDataManager::Instance());
    AddDependency(EraAndStableDataManager::Instance());
    AddDependency(SSGroupDataManager::Instance());
    AddDependency(PowerDataManager::Instance());
    AddDependency(CurrencyDataManager::Instance());
}

// The index holds pointers to the rows of this table, which is why OnUnload clears it. Forms of
// one group stay in the order of the database. Each shard currency also learns here which group it
// belongs to.
void WrestlerDataManager::PostLoad() {
    for (const WrestlerData* form : GetDatabase()) {
        formsByGroup[form->SSGroupID].push_back(form);
        if (form->ShardType)
            CurrencyDataManager::Instance().SetCharacterShardGroup(form->ShardType->ID, form->SSGroupID);
    }
}

const WrestlerData* WrestlerDataManager::GetForm(std::string_view groupID, int rarity) const {
    const auto group = formsByGroup.find(groupID);
    if (group == formsByGroup.end()) return nullptr;
    // If two forms of a group share a rarity, the first in the database is found.
    const auto form = std::ranges::find(group->second, rarity, &WrestlerData::Rarity);
    return form == group->second.end() ? nullptr : *form;
}

const WrestlerData* WrestlerDataManager::GetLowestForm(std::string_view groupID) const {
    // Counting up through the rarities makes the result independent of the order of the rows. With
    // a highest rarity of 6 this tries 1 to 5, so a group that exists at 6 alone gives null and
    // cannot be activated with shards.
    for (int rarity = 1; rarity < MiscParams::WrestlerRarityMax(); ++rarity) {
        if (const WrestlerData* form = GetForm(groupID, rarity)) return form;
    }
    return nullptr;
}

const WrestlerData* WrestlerDataManager::GetHighestForm(std::string_view groupID) const {
    for (int rarity = MiscParams::WrestlerRarityMax(); rarity >= 1; --rarity) {
        if (const WrestlerData* form = GetForm(groupID, rarity)) return form;
    }
    return nullptr;
}

bool WrestlerDataManager::CanActivateNow(std::string_view groupID, const IWrestlerOwner& player) const {
    const WrestlerData* form = GetLowestForm(groupID);
    // Without this check a cost of 0 would be met by a player who holds no shards at all.
    if (!form || form->UnlockShardCost < 1) return false;
    // The shards of a form that names no currency for them have the form's own id.
    return player.GetCurrencyAmount(form->ShardType ? form->ShardType->ID : form->ID) >= form->UnlockShardCost;
}

int WrestlerDataManager::GetLevelPower(int rarity, int level) {
    return GetPower(MiscParams::Power_RangeForCharacterLevel(), rarity, level, MiscParams::Power_MaxLevelForCalc());
}

int WrestlerDataManager::GetMovePower(int rarity, int moveLevel) {
    return GetPower(MiscParams::Power_RangeForMove(), rarity, moveLevel, MiscParams::Power_MaxMoveLevelForCalc());
}
