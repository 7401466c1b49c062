/*
 * Looks for goals that the level cannot meet, or that ask for nothing. ValidateGoal first lets a
 * numbered goal pass if some piece brings more than the spawn limits count, and then picks the
 * check by the type of the goal. Goals for pieces and for tiles both end in CheckSupply, which
 * compares the wanted number with the supply that the game reports. The game is only read, and an
 * empty answer means that no fault was found.
 */
#include "devtools/editor/rules/GoalCheck.h"

#include "battle/board/rules/flow/PZGame.h"
#include "core/json/FieldReaders.h"
#include "core/util/Wildcard.h"

namespace {

std::string Report(int goalIndex, std::string_view reason) {
    return fmt::format("Validation failed for goal{}: {}", goalIndex, reason);
}

/// What a goal asks for, and what the level can give; both negative for "all" and "without end".
struct SupplyCheck {
    std::string name;
    const char* noun;
    /// How the report calls those that are still to come, and all of them.
    const char* spawnedNoun;
    const char* allNoun;
    // The key of the number, which the report names when it is zero.
    const char* countName;
    int wanted;
    int supply;
};

// The cases are told apart by sign. Wanted 10 with a supply of 6 gives "6 of 10", while wanted -1
// with a supply of 6 passes, since all six can be cleared. Wanted -1 fails both with an endless
// supply and with none.
std::optional<GoalFault> CheckSupply(int goalIndex, const SupplyCheck& check) {
    if (check.wanted == 0)
        return GoalFault{Report(goalIndex, fmt::format("{} is zero", check.countName)), "asks for none"};
    if (check.wanted < 0 && check.supply < 0) {
        return GoalFault{
            Report(goalIndex, fmt::format("infinite # of {} {} are spawned when the goal is set to clear ALL {}",
                                          check.name, check.noun, check.allNoun)),
            "never ends: more keep coming"};
    }
    if (check.wanted < 0 && check.supply == 0)
        return GoalFault{Report(goalIndex, fmt::format("no {} {} are spawned", check.name, check.noun)),
                         "there are none"};
    // An endless supply is -1 and so smaller than any wanted number; without the test for >= 0 it
    // would be reported as a shortage.
    if (check.wanted > 0 && check.supply >= 0 && check.supply < check.wanted) {
        return GoalFault{Report(goalIndex, fmt::format("not enough {} {} will be spawned ({}/{})", check.name,
                                                       check.spawnedNoun, check.supply, check.wanted)),
                         fmt::format("can't be reached: {} of {}", check.supply, check.wanted)};
    }
    return std::nullopt;
}

/// Whether `brings` holds for a piece that lies on the board or falls onto it.
template <class Test>
bool HasSource(const LevelBoardDef& level, Test brings) {
    // Cells may be empty and spawn entries may lack a template, so null is sorted out here and
    // `brings` can take a reference.
    const auto isSource = [&](const BlockTemplate* block) { return block && brings(*block); };
    return std::ranges::any_of(level.cells, [&](const auto& cell) { return isSource(cell.block); }) ||
           std::ranges::any_of(level.spawners, [&](const SpawnerDef& spawner) {
               return std::ranges::any_of(spawner.spawnList, isSource, &SpawnInfo::blockTemplate);
           });
}

/// The spawn limits do not count what only comes out of breakable pieces, such as jelly out of jelly, nor that an
/// unbreakable birdhouse counts with every hit.
bool BringsMore(const BlockTemplate& block, const GoalInfo& goal, const BoardContent& content) {
    // For tiles only the tile that a piece leaves behind matters. A piece that names none is
    // turned down before the goal's name is tried as a pattern.
    if (goal.goalType == GoalType::ClearTiles) {
        const std::string tileName = QZUtils::LoadString(block.keys, "spawnedTileTemplate", "");
        return !tileName.empty() && WildcardMatch(tileName, goal.tileName);
    }
    if (goal.gemType != GemType::Obstacle) return false;
    if (block.incrementDestroyedTallyForInvincibleBlock && block.obstacleType == goal.obstacleType) return true;
    // Only the direct offspring is looked at, not what that one brings forth in turn.
    const BlockTemplate* offspring = content.FindBlockTemplate(QZUtils::LoadString(block.keys, "blockToSpawn", ""));
    return offspring && offspring->obstacleType == goal.obstacleType;
}

std::optional<GoalFault> CheckPieces(const PZGame& game, int goalIndex, const GoalInfo& goal) {
    if (goal.gemType == GemType::None) return GoalFault{Report(goalIndex, "gemType is not set"), "names no piece"};
    // Power pieces are not held against the supply. They only need a positive number, so "all" is
    // a fault here.
    if (IsPowerGem(goal.gemType) || goal.gemType == GemType::Power_ClearLine) {
        if (goal.gemCount > 0) return std::nullopt;
        return GoalFault{Report(goalIndex, "gemCount should be greater than 0 for power pieces"), "needs a number"};
    }
    const bool isObstacle = goal.gemType == GemType::Obstacle;
    // An obstacle is named by its obstacle type, as its gem type would only say that it is one.
    // The supply is asked for with both types.
    return CheckSupply(goalIndex,
                       {.name = std::string(isObstacle ? GetEnumName(goal.obstacleType) : GetEnumName(goal.gemType)),
                        .noun = "pieces",
                        .spawnedNoun = "blocks",
                        .allNoun = "gems",
                        .countName = "gemCount",
                        .wanted = goal.gemCount,
                        .supply = game.GetSpawnLimits().GetSpawnedGemCount(goal.gemType, goal.obstacleType, true)});
}

}  // namespace

std::optional<GoalFault> ValidateGoal(const PZGame& game, int goalIndex) {
    const LevelBoardDef& level = game.GetLevel();
    const GoalInfo& goal = level.goals.at(goalIndex);
    const auto bringsMore = [&](const BlockTemplate& block) { return BringsMore(block, goal, *level.content); };
    // This comes before the supply is counted: a goal of 20 passes with a counted supply of 6 if a
    // piece on the board or in a spawner brings more. Goals for "all" go on to the checks below,
    // since a further source does not help to bring them to an end.
    if (goal.GetTargetCount() > 0 && HasSource(level, bringsMore)) return std::nullopt;
    switch (goal.goalType) {
    case GoalType::ClearPieces: return CheckPieces(game, goalIndex, goal);
    case GoalType::UsePowerPieces:
        // Using power pieces needs a type and a positive number; no supply is asked for.
        if (goal.powerPieceType == PowerPieceType::None)
            return GoalFault{Report(goalIndex, "powerPieceType is not set"), "names no power piece"};
        if (goal.powerPieceCount <= 0)
            return GoalFault{Report(goalIndex, "powerPieceCount should be greater than 0"), "asks for none"};
        return std::nullopt;
    case GoalType::ClearTiles:
        if (goal.tileName.empty()) return GoalFault{Report(goalIndex, "gridCellPrefab is not set"), "names no tile"};
        return CheckSupply(goalIndex, {.name = goal.tileName,
                                       .noun = "tiles",
                                       .spawnedNoun = "tiles",
                                       .allNoun = "tiles",
                                       .countName = "tileCount",
                                       .wanted = goal.tileCount,
                                       .supply = game.GetSpawnLimits().GetSpawnedTileCount(goal.tileName, true)});
    // For these two nothing is checked.
    case GoalType::ScorePoints:
    case GoalType::AssemblePieces: return std::nullopt;
    }
    return std::nullopt;
}
