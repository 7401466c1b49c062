#pragma once

#include <span>

#include "battle/board/rules/battle/GoalInfo.h"
#include "battle/board/rules/core/PZGameBoard.h"

/// The board of a battle: it also keeps the score and knows how far the level's goals have got. Goals are named by
/// their place in the level's list.
class DWGameBoard : public PZGameBoard {
public:
    static constexpr std::array<int, 3> defaultStarScores{10000, 20000, 30000};

    DWGameBoard(PZGame& game, const LevelBoardDef& level, BoardTimeline& timeline, uint64_t seed);
    using PZGameBoard::Build;
    void CopyFrom(const DWGameBoard& original);

    int GetScore() const { return score; }
    /// Gives what it has added, after the battle's factor.
    int AddScore(int points);
    /// The level file's own thresholds, or else those of the level's row.
    std::array<int, 3> GetStarScores(std::array<int, 3> ofLevelRow = defaultStarScores) const;
    int GetStarCount(std::array<int, 3> ofLevelRow = defaultStarScores) const;

    std::span<const GoalInfo> GetGoals() const;
    /// False for a level that is not decided by goals.
    bool AreAllGoalsCompleted() const;
    /// False for -1.
    bool IsGoalCompleted(int goalIndex) const;
    /// Below 0 when more was done than asked.
    int GetRemainingCount(int goalIndex) const;
    /// The first goal that asks for such pieces, or -1.
    int FindGoal(GemType gemType, ObstacleType obstacleType, bool ignoreIfGoalComplete = false) const;
    /// The first goal of pieces in order that is not completed, or -1.
    int GetCurrentActiveAssemblePiecesGoal() const;
    int GetCurrentAssembledPieceIndex(int goalIndex) const { return assembledCounts[goalIndex]; }
    int GetDestroyedPowerPieceCount(PowerPieceType type) const;
    int GetCharacterShardBlockCount() const;
    /// Whether a goal asks for it, or for a piece above it that must reach the bottom.
    bool IsAnObjective(const PZGameBlock& block, bool ignoreIfGoalComplete) const;
    bool IsAnObjective(const Tile& tile, bool ignoreIfGoalComplete) const;

    /// Counts a piece for its goal and in the tallies, without points and without destroying it.
    void AddBlockTally(const PZGameBlock& block) { AddBlockTally(block.GetGemType(), block.GetObstacleType(), block); }
    /// The same for a piece of any kind, which is seen to come out of `source`.
    void AddBlockTally(GemType gemType, ObstacleType obstacleType, const PZGameBlock& source);
    /// Both count it and give the points that it was worth.
    int OnBlockDestroyed(const PZGameBlock& block, const Hit& hit);
    int OnTileDestroyed(const Tile& tile, const Hit& hit);

private:
    void Assemble(const PZGameBlock& block);
    void RecordCollected(int goalIndex, CellIndex cell, const BoardLook& look);

    int score = 0;
    /// For each goal.
    std::vector<int> assembledCounts;
};
