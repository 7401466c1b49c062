/*
 * Builds the goals that can be offered for a level, and steps and names the numbers in them. List
 * goes over the cells, the spawners and what the pieces found there bring forth, and gives each
 * goal as keys without a goal number. Read puts such keys into the numbered form that GoalInfo is
 * read from, so an offered goal can be shown like one of the level. GetCountKey and StepCount then
 * tell which key a change goes to and which number it gets.
 */
#include "devtools/editor/rules/GoalChoices.h"

#include <set>

#include "battle/board/rules/battle/GoalInfo.h"
#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelBoardDef.h"
#include "core/json/FieldReaders.h"
#include "devtools/editor/rules/EditedLevel.h"
#include "devtools/editor/rules/NumberedEntries.h"

namespace {

// One step of a score, and also the lowest score a step can reach.
constexpr int scoreStep = 500;

/// It cannot be broken, so a goal asks for hits.
bool CountsHits(const BlockTemplate& block) {
    return block.incrementDestroyedTallyForInvincibleBlock;
}

}  // namespace

std::vector<JsonObject> GoalChoices::List(const LevelBoardDef& level) {
    std::vector<JsonObject> goals;
    for (const GemType color : level.GetUsedColorGemTypes())
        goals.push_back({{"goalType", "ClearPieces"}, {"gemType", GetEnumName(color)}, {"gemCount", 20}});
    std::vector<const BlockTemplate*> blocks;
    std::vector<const TileTemplate*> tiles;
    // Leaves out null and what is known already, and keeps the order of finding, which becomes the
    // order of the goals.
    const auto add = [](auto& kinds, const auto* kind) {
        if (kind && std::ranges::count(kinds, kind) == 0) kinds.push_back(kind);
    };
    for (const LevelBoardDef::Cell& cell : level.cells) {
        add(blocks, cell.block);
        if (cell.tile && !cell.tile->IsLarge()) add(tiles, cell.tile);
    }
    for (const SpawnerDef& spawner : level.spawners) {
        for (const SpawnInfo& info : spawner.spawnList) add(blocks, info.blockTemplate);
    }
    // What some bring forth can be asked for too.
    for (size_t index = 0; index < blocks.size(); ++index) {
        // The list grows while it is walked, so the loop goes by index and asks for the size each
        // time. Offspring of offspring are found too, and two pieces that bring forth each other
        // come to an end because `add` takes neither twice.
        const JsonObject& keys = blocks[index]->keys;
        add(blocks, level.content->FindBlockTemplate(QZUtils::LoadString(keys, "blockToSpawn", "")));
        add(tiles, level.content->FindTileTemplate(QZUtils::LoadString(keys, "spawnedTileTemplate", "")));
    }
    // This has to wait until the loop above is done: a piece that no goal can ask for may still
    // bring forth one that a goal can.
    std::erase_if(blocks, [](const BlockTemplate* block) {
        const bool canBeBroken = block->model->startingCounter >= 0;
        return block->blockType != BlockType::Obstacle || !(canBeBroken || CountsHits(*block));
    });
    std::set<ObstacleType> obstacles;
    for (const BlockTemplate* block : blocks) {
        // Several templates can share one obstacle type. The first one found makes the goal and
        // decides whether it starts with "all" or with a number.
        if (!obstacles.insert(block->obstacleType).second) continue;
        goals.push_back({{"goalType", "ClearPieces"},
                         {"gemType", "Obstacle"},
                         {"obstacleType", GetEnumName(block->obstacleType)},
                         {"gemCount", CountsHits(*block) ? usualCount : -1}});
    }
    for (const TileTemplate* tile : tiles)
        goals.push_back({{"goalType", "ClearTiles"}, {"tileName", tile->name}, {"tileCount", -1}});
    for (const PowerPieceType power :
         {PowerPieceType::LineClear, PowerPieceType::AreaClear, PowerPieceType::ColorClear})
        goals.push_back(
            {{"goalType", "UsePowerPieces"}, {"powerPieceType", GetEnumName(power)}, {"powerPieceCount", 3}});
    goals.push_back({{"goalType", "ScorePoints"}, {"scoreType", "Score"}, {"score", 5000}});
    // The content must hold at least one part, since front() needs a list that is not empty.
    const JsonObject firstPart = MakePart(*ListParts(*level.content).front());
    goals.push_back({{"goalType", "AssemblePieces"}, {partsKey, NumberedEntries::Write({firstPart})}});
    return goals;
}

GoalInfo GoalChoices::Read(const JsonObject& goalKeys, const BoardContent& content) {
    // One goal is dressed up as a whole list of one: "gemCount" becomes "goal0_gemCount", next to
    // a "goalCount" of 1.
    JsonObject keys{{"goalCount", 1}};
    for (const auto& entry : goalKeys) keys["goal0_" + std::string(entry.key())] = entry.value();
    return GoalInfo::DeserializeGoals(keys, content).front();
}

std::string_view GoalChoices::GetCountKey(GoalType type) {
    switch (type) {
    case GoalType::ClearPieces: return "gemCount";
    case GoalType::ScorePoints: return "score";
    case GoalType::UsePowerPieces: return "powerPieceCount";
    case GoalType::ClearTiles: return "tileCount";
    case GoalType::AssemblePieces: return "";
    }
    return "";
}

int GoalChoices::StepCount(const GoalInfo& goal, int count, int direction) {
    if (goal.goalType == GoalType::ScorePoints) return std::max(count + direction * scoreStep, scoreStep);
    const bool canBeAll = goal.goalType == GoalType::ClearTiles || goal.gemType == GemType::Obstacle;
    // Zero is stepped over. For an obstacle 1 goes down to -1 and -1 goes up to 1, while for a
    // coloured piece 1 stays 1.
    if (count < 0) return direction > 0 ? 1 : -1;
    if (count + direction < 1) return canBeAll ? -1 : 1;
    return count + direction;
}

std::vector<const BlockTemplate*> GoalChoices::ListParts(const BoardContent& content) {
    std::vector<const BlockTemplate*> parts;
    for (const BlockTemplate& block : content.GetBlockTemplates()) {
        // Parts are known by the start of their name alone, so a template named otherwise is not
        // offered.
        if (block.name.starts_with("Block_Sandwich_")) parts.push_back(&block);
    }
    return parts;
}

// It comes often as long as it is the next one.
JsonObject GoalChoices::MakePart(const BlockTemplate& part) {
    return {{"spawnBlockPrefab", EditedLevel::GetPath(part)}, {"activeWeightScale", 50}};
}
