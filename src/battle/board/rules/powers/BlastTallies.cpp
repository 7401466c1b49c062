/*
 * Counts what is destroyed and matched, and hands the counts out by name. Pieces and match lengths
 * are no longer counted once the tallies are frozen, while collected item indices still are. The
 * two ForEach methods walk over the counts that are not zero, and the two maps are built from
 * them.
 */
#include "battle/board/rules/powers/BlastTallies.h"

#include <numeric>

#include "battle/board/rules/battle/DWGameBlockItem.h"

namespace {

/// Empty for a gem of no family.
std::string_view GetFamilyName(GemType gemType) {
    if (IsLineGem(gemType)) return "Power_ClearLine";
    return IsColorClearGem(gemType) ? "Power_ClearColor" : "";
}

}  // namespace

void BlastTallies::OnDestroyBlock(const PZGameBlock& block, bool silent) {
    if (!silent && !isFrozen) blocks.Add(block.GetGemType(), block.GetObstacleType());
    const DWGameBlockItem* item = DWGameBlockItem::From(&block);
    // Stands outside the check above on purpose of the count: an item destroyed silently or after
    // the freeze is still collected. A negative index means that there is nothing to collect.
    if (item && item->spawnItemIndex >= 0) collectedSpawnItemIndices.push_back(item->spawnItemIndex);
}

void BlastTallies::AddBlastedCountInfo(int matchLength) {
    // The length is used as an index, and `at` throws for one beyond the table.
    if (!isFrozen) ++matchesByLength.at(matchLength);
}

int BlastTallies::GetPowerUsedCount() const {
    return std::accumulate(powersUsed.begin(), powersUsed.end(), 0);
}

void BlastTallies::ForEachBlastedPiece(const std::function<void(std::string_view name, int count)>& use) const {
    const auto add = [&](std::string_view name, int count) {
        if (!name.empty()) use(name, count);
    };
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        const GemType type = GetGemTypeOfSlot(slot);
        const int count = blocks.GetExactly(type);
        if (count == 0) continue;
        add(GetEnumName(type), count);
        // A power gem is reported twice, under its own name and its family's, so the counts add up
        // to more than the pieces destroyed. A family name may come several times, once for each
        // of its gem types.
        add(GetFamilyName(type), count);
    }
    for (int kind = 0; kind < obstacleTypeCount; ++kind) {
        if (const int count = blocks.Get(GemType::Obstacle, ObstacleType(kind)))
            add(GetEnumName(ObstacleType(kind)), count);
    }
}

void BlastTallies::ForEachMatchLength(const std::function<void(int length, int count)>& use) const {
    for (size_t length = 0; length < matchesByLength.size(); ++length) {
        if (matchesByLength[length] > 0) use(static_cast<int>(length), matchesByLength[length]);
    }
}

std::map<std::string, int> BlastTallies::GetBlastedBlockInfo() const {
    std::map<std::string, int> counts;
    // Has to add and not assign: two line gems of one type and three of another arrive as 2 and 3
    // under "Power_ClearLine" and make 5.
    ForEachBlastedPiece([&](std::string_view name, int count) { counts[std::string(name)] += count; });
    return counts;
}

std::map<std::string, int> BlastTallies::GetBlastedComboInfo() const {
    std::map<std::string, int> counts;
    // Each length comes only once, so assigning is enough. The keys are text and sort as such,
    // with "10" before "4".
    ForEachMatchLength([&](int length, int count) { counts[std::to_string(length)] = count; });
    return counts;
}
