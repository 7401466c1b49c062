#include "battle/board/rules/level/BlockTemplate.h"

#include "battle/board/rules/battle/DWGameBlock.h"
#include "battle/board/rules/battle/DWGameBlockItem.h"
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "core/json/EnumReaders.h"
#include "engine/base/Log.h"

namespace {

StringMap<BlockTemplate::Class>& GetObstacleClasses() {
    static StringMap<BlockTemplate::Class> classes;
    return classes;
}

}  // namespace

void BlockTemplate::Read() {
    obstacleType = QZUtils::LoadEnum(keys, "obstacleType", ObstacleType::None);
    gemType = obstacleType != ObstacleType::None ? GemType::Obstacle : QZUtils::LoadEnum<GemType>(keys, "gemType");
    clearedColor = GetClearedColor(gemType);
    if (gemType == GemType::Obstacle) blockType = BlockType::Obstacle;
    if (IsItemGem(gemType)) blockType = BlockType::Item;
    ReadSize("gridWidth", "gridHeight");
    if (blockType == BlockType::Gem && IsLarge()) Throw("a gem covers one cell");

    incrementDestroyedTallyForInvincibleBlock =
        QZUtils::LoadBool(keys, "incrementDestroyedTallyForInvincibleBlock", false);
    oneHitPerPowerGem = QZUtils::LoadBool(keys, "oneHitPerPowerGem", false);
    allowMultiHit = QZUtils::LoadBool(keys, "allowMultiHit", true);
    canBePlacedInOutsideCell = QZUtils::LoadBool(keys, "canBePlacedInOutsideCell", false);

    blockClass = FindClass();
    model = blockClass.create();
    model->blockTemplate = this;
    model->gemType = gemType;
}

bool BlockTemplate::Register(std::string_view className, Class blockClass) {
    return GetObstacleClasses().emplace(className, blockClass).second;
}

BlockTemplate::Class BlockTemplate::FindClass() const {
    if (blockType == BlockType::Gem) return Describe<DWGameBlock>();
    if (blockType == BlockType::Item) return Describe<DWGameBlockItem>();

    const std::string className = QZUtils::LoadString(keys, "class", GetEnumName(obstacleType));
    const auto found = GetObstacleClasses().find(className);
    if (found != GetObstacleClasses().end()) return found->second;
    if (keys.contains("class")) Throw("there is no obstacle class \"{}\"", className);
    return Describe<PZGameBlockObstacle>();
}
