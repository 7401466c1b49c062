/*
 * Turns weighted tables into rewards by way of one weighted pick. A roll builds its weights in the
 * same order as its candidates, so that the picked position leads straight back to the row. An
 * unusable candidate gets weight 0 instead of being removed, which keeps the positions aligned.
 * Gacha pulls and bags repeat such rolls and leave out those without a result, so a list can be
 * shorter than was asked for.
 */
#include "loot/rules/LootRolls.h"

#include "core/util/QelRandom.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaWeightTable.h"
#include "loot/tables/GrabBagData.h"

namespace {

/// A position in the list, each as likely as its weight; none when no weight is positive.
std::optional<size_t> PickByWeight(const std::vector<int>& weights) {
    // Negative weights count as 0 here and in the walk below, so that both agree on the total.
    uint64_t total = 0;
    for (const int weight : weights) total += std::max(weight, 0);
    if (total == 0) return std::nullopt;

    const uint64_t highBits = uint64_t{QelRandom::GetBits()} << 32;
    // The remainder is below the total, so the walk ends inside the list. For weights 2, 0 and 3,
    // a ticket of 2 drops to 0 at the first, stays there at the second and turns negative at the
    // third, which is picked.
    auto ticket = static_cast<int64_t>((highBits | QelRandom::GetBits()) % total);
    size_t position = 0;
    while ((ticket -= std::max(weights[position], 0)) >= 0) ++position;
    return position;
}

// A count below 1 cannot be drawn. If no count can, the bag's minimum applies.
int RollPullCount(const GrabBagData& bag) {
    std::vector<int> weights;
    for (const auto& [count, weight] : bag.PullCounts) weights.push_back(count >= 1 ? weight : 0);
    const std::optional<size_t> picked = PickByWeight(weights);
    return picked ? bag.PullCounts[*picked].count : bag.PullCountMin;
}

std::optional<RewardEntry> RollBagPool(std::string_view poolId) {
    const auto pool = GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(poolId);
    std::vector<int> weights;
    // A row that makes no item stays in the list but is never drawn.
    for (const auto& [data, weight] : pool) weights.push_back(data->GenerateInventoryItem().IsEmpty() ? 0 : weight);
    const std::optional<size_t> picked = PickByWeight(weights);
    if (!picked) return std::nullopt;
    const GrabBagPoolData& item = *pool[*picked].data;
    return RewardEntry(item.GetItemID(), item.GetAmount());
}

}  // namespace

std::optional<RewardEntry> LootRolls::Roll(const GachaWeightTable& table) {
    std::vector<int> weights;
    for (const RewardEntry& entry : table.WeightEntries) weights.push_back(entry.Weight);
    // Pool lines follow the direct entries. With 3 entries, position 4 is therefore the pool line
    // at index 1.
    for (const auto& line : table.PoolEntries) weights.push_back(line.pool->WeightEntries.empty() ? 0 : line.weight);
    const std::optional<size_t> picked = PickByWeight(weights);
    if (!picked) return std::nullopt;
    if (*picked < table.WeightEntries.size()) return table.WeightEntries[*picked];

    const GachaWeightTable::PoolEntry& line = table.PoolEntries[*picked - table.WeightEntries.size()];
    std::optional<RewardEntry> reward = Roll(*line.pool);
    // The line's amount, raised to at least 1, replaces that of the entry drawn from the pool.
    reward->Amount = std::max(line.amount, 1);
    return reward;
}

std::vector<RewardEntry> LootRolls::RollTable(const GachaWeightTable& table, int count) {
    std::vector<RewardEntry> rewards;
    for (int i = 0; i < count; ++i) {
        if (std::optional<RewardEntry> reward = Roll(table)) rewards.push_back(std::move(*reward));
    }
    return rewards;
}

std::vector<RewardEntry> LootRolls::RollTable(std::string_view tableId, int count) {
    const GachaWeightTable* table = GachaWeightDataManager::Instance().GetData(tableId, AllowNull);
    return table ? RollTable(*table, count) : std::vector<RewardEntry>();
}

std::vector<RewardEntry> LootRolls::RollGacha(const GachaEventData& event, int pulls, int guaranteedPulls) {
    if (!event.WeightTable || pulls < 1) return {};
    // Of 10 pulls with 1 guaranteed, 9 come from the ordinary table and the last from the
    // guaranteed one. Without a guaranteed table all 10 are ordinary.
    const int guaranteed = event.GuaranteedDropWeightTable ? std::clamp(guaranteedPulls, 0, pulls) : 0;
    std::vector<RewardEntry> rewards = RollTable(*event.WeightTable, pulls - guaranteed);
    if (guaranteed > 0)
        std::ranges::move(RollTable(*event.GuaranteedDropWeightTable, guaranteed), std::back_inserter(rewards));
    return rewards;
}

std::vector<RewardEntry> LootRolls::RollBag(const GrabBagData& bag) {
    std::vector<RewardEntry> rewards;
    // No pools means no items, which also keeps the index below from wrapping around. With two
    // pools and a count of 4, the second pool serves the last three.
    const size_t count = bag.BagPoolIDs.empty() ? 0 : RollPullCount(bag);
    for (size_t i = 0; i < count; ++i) {
        const std::string& poolId = bag.BagPoolIDs[std::min(i, bag.BagPoolIDs.size() - 1)];
        if (std::optional<RewardEntry> reward = RollBagPool(poolId)) rewards.push_back(std::move(*reward));
    }
    return rewards;
}
