#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "battle/board/rules/core/GemType.h"
#include "battle/board/rules/core/ObstacleType.h"

/// Counts of pieces by gem type and by kind of obstacle.
class BlockTally {
public:
    void Add(GemType gemType, ObstacleType obstacleType, int count = 1);
    /// Of that kind of obstacle, or of all gem types that have every flag of `gemType`: `None` counts everything.
    int Get(GemType gemType, ObstacleType obstacleType = ObstacleType::None) const;
    int GetExactly(GemType gemType) const { return gems[GetGemSlot(gemType)]; }

private:
    std::array<int, gemSlotCount> gems{};
    std::array<int, obstacleTypeCount> obstacles{};
};

/// What has happened on a board in this level. Goals, spawn limits and abilities read it.
class BoardTallies {
public:
    BlockTally destroyed;
    /// Since the last match that the player made.
    BlockTally destroyedThisTurn;
    BlockTally destroyedPrevTurn;
    BlockTally spawned;
    /// The rainbow gems that were placed from outside.
    int rainbowGemCount = 0;
    /// By `BoardTemplate::index`.
    std::vector<int> spawnedByTemplate;
    /// The turns in which each combination of power gems, such as "bomb+rocket", was made.
    std::map<std::string, int, std::less<>> powerCombos;

    void AddBlockTally(GemType gemType, ObstacleType obstacleType, int count = 1);
    void AddTileTally(std::string_view tileName);
    /// Counts once a turn, and only effects that take two gems.
    void AddPowerCombo(PowerEffectType effect);
    /// The name may be a pattern with "*" and "?".
    int GetDestroyedTileCount(std::string_view tileName) const;
    const std::map<std::string, int, std::less<>>& GetDestroyedTiles() const { return destroyedTiles; }
    int GetNumDistinctColors() const;

    void OnBeginTurn();
    void OnMatchMade() { destroyedThisTurn = {}; }

private:
    std::map<std::string, int, std::less<>> destroyedTiles;
    std::array<bool, powerEffectCount> combosThisTurn{};
};
