#pragma once

#include <string>
#include <vector>

#include "battle/board/rules/level/BlockTemplate.h"

class BoardContent;

/// One kind of piece that a column can bring forth.
struct SpawnInfo {
    const BlockTemplate* blockTemplate = nullptr;
    int weight = 1;
    std::string spawnParams;
    bool disableSpawnDuringInitialFill = false;
    /// Where it may land, counted from 1 at the top; below 1 there is no limit.
    int minSpawnRow = -1;
    int maxSpawnRow = -1;

    /// The numbered entries of a level file's list. One whose path names nothing has no template.
    static std::vector<SpawnInfo> ReadList(const JsonObject& list, const BoardContent& content);
};

enum class SpawnOrderType { Random, Sequential };
ENUM_NAMES(SpawnOrderType, Random, Sequential);

/// What a level says about the spawner above one column.
struct SpawnerDef {
    bool spawningEnabled = true;
    SpawnOrderType spawnOrder = SpawnOrderType::Random;
    bool disableItemDrops = false;
    std::vector<SpawnInfo> spawnList;
    /// The level names nothing, so the list holds the five usual colours. A required one then comes in spite of bans.
    bool isDefaultList = false;
};

/// Bounds on one kind of piece. A negative maximum is none.
struct SpawnLimitInfo {
    GemType gemType = GemType::None;
    ObstacleType obstacleType = ObstacleType::Crate;
    int minBoardCount = 0;
    int maxBoardCount = -1;
    int maxSpawnsPerLevel = -1;

    bool Concerns(GemType gem, ObstacleType obstacle) const {
        return gem == gemType && (gem != GemType::Obstacle || obstacle == obstacleType);
    }
};

/// Bounds on one kind of tile. A negative maximum is none.
struct TileSpawnLimitInfo {
    std::string tileName;
    int maxBoardCount = -1;
    int maxSpawnsPerLevel = -1;
};
