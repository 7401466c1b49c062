#include "battle/rules/BlastTallies.h"

#include "battle/rules/DWGameBlockItem.h"

void BlastTallies::OnDestroyBlock(const PZGameBlock& block, bool silent) {
    if (!silent && !isFrozen) blocks.Add(block.GetGemType(), block.GetObstacleType());
    if (block.GetTemplate().blockType != BlockType::Item) return;
    const int index = static_cast<const DWGameBlockItem&>(block).spawnItemIndex;
    if (index >= 0) collectedSpawnItemIndices.push_back(index);
}

void BlastTallies::AddBlastedCountInfo(int matchLength) {
    if (!isFrozen) ++matchesByLength.at(matchLength);
}

std::map<std::string, int> BlastTallies::GetBlastedBlockInfo() const {
    std::map<std::string, int> counts;
    const auto add = [&](std::string_view key, int count) {
        if (count > 0) counts[std::string(key)] += count;
    };
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        const GemType type = GetGemTypeOfSlot(slot);
        add(GetEnumName(type), blocks.GetExactly(type));
        if (IsLineGem(type)) add("Power_ClearLine", blocks.GetExactly(type));
        if (IsColorClearGem(type)) add("Power_ClearColor", blocks.GetExactly(type));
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
