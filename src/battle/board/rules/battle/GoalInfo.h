#pragma once

#include <string>
#include <vector>

#include "battle/board/rules/level/SpawnInfo.h"

class BoardContent;
class LevelArchive;
class LevelData;

enum class GoalType { ClearPieces, ScorePoints, UsePowerPieces, ClearTiles, AssemblePieces };
ENUM_NAMES(GoalType, ClearPieces, ScorePoints, UsePowerPieces, ClearTiles, AssemblePieces);

enum class ScoreType { None = -1, Score };
ENUM_NAMES(ScoreType, None, Score);

enum class PowerPieceType { None = -1, LineClear, AreaClear, ColorClear };
ENUM_NAMES(PowerPieceType, None, LineClear, AreaClear, ColorClear);

/// One piece of a goal that is assembled in order. The spawners bring it forth while that goal is the current one.
struct AssembledPieceInfo : SpawnInfo {
    /// On its weight while it is the next piece, in `columns`.
    float activeWeightScale = 1;
    CellSet columns;
};

/// What a level asks for. How far it has got is known to the `DWGameBoard`.
struct GoalInfo {
    GoalType goalType = GoalType::ClearPieces;
    GemType gemType = GemType::None;
    ObstacleType obstacleType = ObstacleType::None;
    /// Negative: until none is left on the board.
    int gemCount = 0;
    ScoreType scoreType = ScoreType::None;
    int score = 0;
    PowerPieceType powerPieceType = PowerPieceType::None;
    int powerPieceCount = 0;
    std::string tileName;
    /// Negative: until none is left on the board.
    int tileCount = 0;
    std::vector<AssembledPieceInfo> assembledPieces;

    /// The goals of a level file. Throws for a bad value.
    static std::vector<GoalInfo> DeserializeGoals(const JsonObject& keys, const BoardContent& content);
    /// For screens outside the battle. None when the archive has no readable file for the level.
    static std::vector<GoalInfo> LoadGoalsFromLevel(const LevelData& level, const BoardContent& content,
                                                    const LevelArchive& archive);

    /// The number that screens show; negative for "all".
    int GetTargetCount() const;
    bool AsksFor(GemType gem, ObstacleType obstacle) const {
        return goalType == GoalType::ClearPieces && gem == gemType &&
               (gem != GemType::Obstacle || obstacle == obstacleType);
    }
};
