/*
 * Works out the chance of each reward in one pull, first for the table's own entries and then for
 * those of its pools, where the chance of the pool is multiplied by that of the entry within it.
 */
#include "support/DropOdds.h"

#include "loot/tables/GachaWeightTable.h"

namespace {

int64_t AddWeights(const GachaWeightTable& table) {
    int64_t total = 0;
    for (const RewardEntry& entry : table.WeightEntries) total += entry.Weight;
    // An empty pool can give nothing, so its weight is left out and the other chances still add up
    // to 1.
    for (const auto& line : table.PoolEntries) total += line.pool->WeightEntries.empty() ? 0 : line.weight;
    return total;
}

void AddEntries(std::vector<DropChance>& chances, const GachaWeightTable& table, double chanceOfTable) {
    const auto total = static_cast<double>(AddWeights(table));
    for (const RewardEntry& entry : table.WeightEntries)
        chances.push_back({entry, chanceOfTable * entry.Weight / total});
}

}  // namespace

std::vector<DropChance> DropOdds::OfPull(const GachaWeightTable& table) {
    std::vector<DropChance> chances;
    AddEntries(chances, table, 1);
    const auto total = static_cast<double>(AddWeights(table));
    for (const GachaWeightTable::PoolEntry& line : table.PoolEntries) {
        const size_t first = chances.size();
        // With a total of 40, a pool of weight 10 has a chance of 0.25, and an entry with 1 of its
        // 4 weights gets 0.0625.
        AddEntries(chances, *line.pool, line.weight / total);
        // Only the rewards just added take the line's amount, with 1 as the least.
        for (size_t i = first; i < chances.size(); ++i) chances[i].reward.Amount = std::max(line.amount, 1);
    }
    return chances;
}
