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
    if (!silent && !isFrozen) AddBlastedBlockInfo(block);
    const DWGameBlockItem* item = DWGameBlockItem::From(&block);
    if (item && item->spawnItemIndex >= 0) collectedSpawnItemIndices.push_back(item->spawnItemIndex);
}

void BlastTallies::AddBlastedBlockInfo(const PZGameBlock& block) {
    const GemType gemType = block.GetGemType();
    blocks.Add(gemType, block.GetObstacleType());
    if (!blockCounted.HasListeners()) return;
    blockCounted.Raise(GetEnumName(gemType), block);
    if (!GetFamilyName(gemType).empty()) blockCounted.Raise(GetFamilyName(gemType), block);
    if (gemType == GemType::Obstacle) blockCounted.Raise(GetEnumName(block.GetObstacleType()), block);
}

void BlastTallies::AddBlastedCountInfo(int matchLength) {
    if (isFrozen) return;
    ++matchesByLength.at(matchLength);
    matchCounted.Raise(matchLength);
}

int BlastTallies::GetPowerUsedCount() const {
    return std::accumulate(powersUsed.begin(), powersUsed.end(), 0);
}

std::map<std::string, int> BlastTallies::GetBlastedBlockInfo() const {
    std::map<std::string, int> counts;
    const auto add = [&](std::string_view key, int count) {
        if (count > 0 && !key.empty()) counts[std::string(key)] += count;
    };
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        const GemType type = GetGemTypeOfSlot(slot);
        add(GetEnumName(type), blocks.GetExactly(type));
        add(GetFamilyName(type), blocks.GetExactly(type));
    }
    for (int kind = 0; kind < obstacleTypeCount; ++kind) {
        add(GetEnumName(ObstacleType(kind)), blocks.Get(GemType::Obstacle, ObstacleType(kind)));
    }
    return counts;
}

std::map<std::string, int> BlastTallies::GetBlastedComboInfo() const {
    std::map<std::string, int> counts;
    for (size_t length = 0; length < matchesByLength.size(); ++length) {
        if (matchesByLength[length] > 0) counts[std::to_string(length)] = matchesByLength[length];
    }
    return counts;
}
