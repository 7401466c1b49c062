#pragma once

#include <filesystem>
#include <memory>
#include <optional>

#include "battle/board/rules/battle/GoalInfo.h"
#include "battle/board/rules/core/PZGameGridCell.h"
#include "battle/board/rules/level/SpawnInfo.h"

enum class InitialBoardFillType { FillFromTop, PreFilledRandomly };
ENUM_NAMES(InitialBoardFillType, FillFromTop, PreFilledRandomly);

/// A level's board file, read and checked. Any number of games can be made from it.
struct LevelBoardDef {
    struct Cell {
        GridCellType type = GridCellType::Outside_Blocking;
        const TileTemplate* tile = nullptr;
        const BlockTemplate* block = nullptr;
        /// The file's keys for this cell, without the "gridcell12" in front.
        JsonObject keys;
    };

    const BoardContent* content = nullptr;
    /// The whole file.
    JsonObject keys;

    int gridWidth = maxGridSize;
    /// With the hidden rows.
    int gridHeight = maxGridSize;
    /// The first row that is not hidden.
    int topRow = 0;
    InitialBoardFillType initialBoardFillType = InitialBoardFillType::FillFromTop;
    std::array<Cell, cellIndexCount> cells;
    /// One for each column.
    std::vector<SpawnerDef> spawners;
    std::vector<SpawnLimitInfo> spawnLimits;
    std::vector<TileSpawnLimitInfo> tileSpawnLimits;

    bool useGoals = false;
    std::vector<GoalInfo> goals;
    /// Negative: no limit.
    int maxMoves = -1;
    std::optional<std::array<int, 3>> overrideStarScores;
    /// Negative: no limit.
    int maxJellySpawnsPerTurn = 1;

    /// What was wrong in the file and has been put right.
    std::vector<std::string> warnings;

    /// Throws, naming the key, when the text is no level.
    static std::shared_ptr<const LevelBoardDef> Deserialize(std::string_view json, const BoardContent& content);
    static std::shared_ptr<const LevelBoardDef> LoadFromFile(const std::filesystem::path& path,
                                                             const BoardContent& content);
    std::string Serialize() const;
    /// A file that was there stays whole when this fails.
    bool SaveToFile(const std::filesystem::path& path) const;

    /// For what the player reads. Empty if there is no such text.
    std::string GetText(std::string_view key) const;
    CellSet GetCells() const { return CellSet::OfArea(0, topRow, gridWidth, gridHeight - topRow); }
    /// The colours that the spawners bring forth, each once.
    std::vector<GemType> GetUsedColorGemTypes() const;
    bool HasSpawner(GemType gemType, ObstacleType obstacleType) const;
};
