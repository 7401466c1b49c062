#pragma once

#include <string_view>

#include "battle/board/rules/core/GemType.h"
#include "battle/board/rules/core/ObstacleType.h"

class PZGame;
struct BlockTemplate;

/// Answers what the level's limits and the battle's effects allow to be brought forth now. Spawners ask it, and so do
/// obstacles that make pieces or tiles.
class SpawnLimits {
public:
    explicit SpawnLimits(const PZGame& game) : game(game) {}

    /// Fewer are on the board than the level wants.
    bool IsRequired(const BlockTemplate& blockTemplate) const;
    bool IsProhibited(const BlockTemplate& blockTemplate) const;
    bool IsTileProhibited(std::string_view tileName) const;
    /// The limit on the board less the tiles that were laid; 0 for a tile without limits.
    int GetProhibitedTileSpawnsRemainingCap(std::string_view tileName) const;

    /// How many the level can bring forth in all; -1 without limit.
    int GetSpawnedGemCount(GemType gemType, ObstacleType obstacleType, bool includeExistingBlocks) const;
    int GetSpawnedTileCount(std::string_view tileName, bool includeExistingTiles) const;

private:
    int CountOnBoard(const BlockTemplate& blockTemplate) const;

    const PZGame& game;
};
