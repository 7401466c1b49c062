/*
 * Turns destroyed pieces and tiles into score, goal progress and `Collected` entries in the
 * board's record. No goal is ever marked as done: `IsGoalCompleted` works it out on each call from
 * the tallies, the score, `assembledCounts` or what still lies on the board. The destruction
 * methods therefore look at the goals first and add to the tallies afterwards, so that the piece
 * that completes a counted goal is still recorded for it. Goal indexes, the level's goal list and
 * `assembledCounts` must stay in step.
 */
#include "battle/board/rules/battle/DWGameBoard.h"

#include <algorithm>
#include <limits>

#include "battle/board/rules/battle/DWGameBlockItem.h"
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/DWBattleEffect.h"
#include "core/util/Wildcard.h"

namespace {

PowerPieceType GetPowerPieceType(GemType gemType) {
    if (IsLineGem(gemType)) return PowerPieceType::LineClear;
    if (gemType == GemType::Power_ClearArea) return PowerPieceType::AreaClear;
    return IsColorClearGem(gemType) ? PowerPieceType::ColorClear : PowerPieceType::None;
}

bool AsksForTile(const GoalInfo& goal, const Tile& tile) {
    return goal.goalType == GoalType::ClearTiles && WildcardMatch(tile.GetTemplate().name, goal.tileName);
}

}  // namespace

// One zero for each goal, also for those that assemble nothing, so that a goal's index can be used
// here directly.
DWGameBoard::DWGameBoard(PZGame& game, const LevelBoardDef& level, BoardTimeline& timeline, uint64_t seed)
    : PZGameBoard(game, level, timeline, seed), assembledCounts(level.goals.size()) {}

// Progress lives in the base's tallies and in these two fields. A new field of progress has to be
// copied here as well, or the copy would judge its goals differently.
void DWGameBoard::CopyFrom(const DWGameBoard& original) {
    PZGameBoard::CopyFrom(original);
    score = original.score;
    assembledCounts = original.assembledCounts;
}

std::array<int, 3> DWGameBoard::GetStarScores(std::array<int, 3> ofLevelRow) const {
    return GetLevel().overrideStarScores.value_or(ofLevelRow);
}

int DWGameBoard::GetStarCount(std::array<int, 3> ofLevelRow) const {
    const std::array<int, 3> thresholds = GetStarScores(ofLevelRow);
    // The first threshold above the score has as many reached ones before it as there are stars,
    // which needs thresholds in rising order. With 10000, 20000 and 30000, a score of 25000 stops
    // at the third and gives 2; exactly 20000 gives 2 as well.
    const auto missed = std::ranges::find_if(thresholds, [&](int threshold) { return score < threshold; });
    return static_cast<int>(missed - thresholds.begin());
}

std::span<const GoalInfo> DWGameBoard::GetGoals() const {
    return GetLevel().goals;
}

bool DWGameBoard::AreAllGoalsCompleted() const {
    // Without the check for an empty list the loop would find nothing unfinished and report a win
    // at once.
    if (!GetLevel().useGoals || GetGoals().empty()) return false;
    for (int index = 0; index < std::ssize(GetGoals()); ++index) {
        if (!IsGoalCompleted(index)) return false;
    }
    return true;
}

bool DWGameBoard::IsGoalCompleted(int goalIndex) const {
    if (goalIndex < 0 || goalIndex >= std::ssize(GetGoals())) return false;
    const GoalInfo& goal = GetGoals()[goalIndex];
    switch (goal.goalType) {
    // A goal without a gem type has a target of 0 and so nothing remaining; the first test keeps
    // it from passing as completed. The empty tile name below is handled for the same reason.
    case GoalType::ClearPieces: return goal.gemType != GemType::None && GetRemainingCount(goalIndex) <= 0;
    case GoalType::ScorePoints: return (goal.scoreType == ScoreType::Score ? score : 0) >= goal.score;
    case GoalType::UsePowerPieces: return GetDestroyedPowerPieceCount(goal.powerPieceType) >= goal.powerPieceCount;
    case GoalType::ClearTiles: return !goal.tileName.empty() && GetRemainingCount(goalIndex) <= 0;
    case GoalType::AssemblePieces: return GetRemainingCount(goalIndex) <= 0;
    }
    return false;
}

// The index must be valid, as it is not checked here. A negative target has no fixed number to
// count down from: the pieces or tiles on the board now are counted, so the result can rise again
// when more arrive. With a target of 20 and 23 destroyed the result is -3.
int DWGameBoard::GetRemainingCount(int goalIndex) const {
    const GoalInfo& goal = GetGoals()[goalIndex];
    const int target = goal.GetTargetCount();
    if (target == 0) return 0;
    switch (goal.goalType) {
    case GoalType::ClearPieces:
        if (target < 0) return FindBlocks(goal.gemType, goal.obstacleType).GetCount();
        return target - tallies.destroyed.Get(goal.gemType, goal.obstacleType);
    case GoalType::ScorePoints: return target - score;
    case GoalType::UsePowerPieces: return target - GetDestroyedPowerPieceCount(goal.powerPieceType);
    case GoalType::ClearTiles:
        return target < 0 ? FindTiles(goal.tileName).GetCount() : target - tallies.GetDestroyedTileCount(goal.tileName);
    case GoalType::AssemblePieces: return target - assembledCounts[goalIndex];
    }
    return 0;
}

int DWGameBoard::FindGoal(GemType gemType, ObstacleType obstacleType, bool ignoreIfGoalComplete) const {
    if (!GetLevel().useGoals) return -1;
    for (int index = 0; index < std::ssize(GetGoals()); ++index) {
        if (!GetGoals()[index].AsksFor(gemType, obstacleType)) continue;
        // A completed goal is passed over, not the end of the search, so a later goal for the same
        // piece can still be found.
        if (!ignoreIfGoalComplete || !IsGoalCompleted(index)) return index;
    }
    return -1;
}

// Goals of this type are worked on one at a time, in list order: a second one gets no pieces until
// the first is completed.
int DWGameBoard::GetCurrentActiveAssemblePiecesGoal() const {
    for (int index = 0; index < std::ssize(GetGoals()); ++index) {
        if (GetGoals()[index].goalType == GoalType::AssemblePieces && !IsGoalCompleted(index)) return index;
    }
    return -1;
}

int DWGameBoard::GetDestroyedPowerPieceCount(PowerPieceType type) const {
    // Ordinary gems map to `None` too, so without this line they would all be counted.
    if (type == PowerPieceType::None) return 0;
    int count = 0;
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        const GemType gemType = GetGemTypeOfSlot(slot);
        // `GetExactly` keeps each slot apart. `Get` matches by flags and could count one gem under
        // several types.
        if (GetPowerPieceType(gemType) == type) count += tallies.destroyed.GetExactly(gemType);
    }
    return count;
}

int DWGameBoard::GetCharacterShardBlockCount() const {
    const auto isShard = [&](CellIndex cell) {
        const DWGameBlockItem* item = DWGameBlockItem::From(GetBlock(cell));
        return item && game.GetHooks().IsCharacterShard(item->spawnItemIndex);
    };
    return GetNonGems().Where(isShard).GetCount();
}

bool DWGameBoard::IsAnObjective(const PZGameBlock& block, bool ignoreIfGoalComplete) const {
    const auto isAskedFor = [&](const PZGameBlock& piece) {
        return FindGoal(piece.GetGemType(), piece.GetObstacleType(), ignoreIfGoalComplete) >= 0;
    };
    // Climbs the column from the cell above the piece to the top row: clearing a piece below helps
    // an obstacle that has to sink. From row 2 it looks at rows 1 and 0. The cast gives null for
    // empty cells and for other pieces, which are skipped.
    for (CellIndex cell = block.GetCell() - rowStride; cell >= 0; cell -= rowStride) {
        const auto* above = dynamic_cast<const PZGameBlockObstacle*>(GetBlock(cell));
        if (above && above->weaknesses.destroyWhenAtBottom && isAskedFor(*above)) return true;
    }
    return isAskedFor(block);
}

bool DWGameBoard::IsAnObjective(const Tile& tile, bool ignoreIfGoalComplete) const {
    for (int index = 0; GetLevel().useGoals && index < std::ssize(GetGoals()); ++index) {
        if (AsksForTile(GetGoals()[index], tile) && !(ignoreIfGoalComplete && IsGoalCompleted(index))) return true;
    }
    return false;
}

// At most one goal gets the record entry, the first in the list that wants the piece and is still
// open. The tally at the end is shared, so every goal that reads it moves on. As it comes last,
// the tenth piece of ten is still recorded, and the eleventh is not.
void DWGameBoard::AddBlockTally(GemType gemType, ObstacleType obstacleType, const PZGameBlock& source) {
    for (int index = 0; GetLevel().useGoals && index < std::ssize(GetGoals()); ++index) {
        const GoalInfo& goal = GetGoals()[index];
        const bool usesIt = goal.goalType == GoalType::UsePowerPieces && IsPowerGem(gemType) &&
                            goal.powerPieceType == GetPowerPieceType(gemType);
        if (!usesIt && !goal.AsksFor(gemType, obstacleType)) continue;
        // The last piece of "all of them" has left the board already, and still flies.
        if (goal.GetTargetCount() >= 0 && IsGoalCompleted(index)) continue;
        RecordCollected(index, source.GetCell(), source.GetLook());
        break;
    }
    tallies.AddBlockTally(gemType, obstacleType);
}

int DWGameBoard::OnBlockDestroyed(const PZGameBlock& block, const Hit& hit) {
    // Stands before the test for `silent`, so a silent hit still advances a goal of pieces in
    // order, though it brings no tally, hook call or points.
    Assemble(block);
    if (hit.silent) return 0;
    // -1 sends the item to the bag. The same item can get a second entry just below if a goal asks
    // for it.
    if (block.GetTemplate().blockType == BlockType::Item) RecordCollected(-1, block.GetCell(), block.GetLook());
    AddBlockTally(block);
    game.GetHooks().OnBlockDestroyed(block, hit);
    return AddScore(block.GetTemplate().points);
}

int DWGameBoard::OnTileDestroyed(const Tile& tile, const Hit& hit) {
    if (hit.silent) return 0;
    for (int index = 0; GetLevel().useGoals && index < std::ssize(GetGoals()); ++index) {
        // There is no break here, unlike for pieces: a tile is recorded for each unfinished goal
        // whose pattern fits its name.
        if (AsksForTile(GetGoals()[index], tile) && !IsGoalCompleted(index)) {
            RecordCollected(index, tile.GetCell(), tile.GetLook());
        }
    }
    tallies.AddTileTally(tile.GetTemplate().name);
    return AddScore(tile.GetTemplate().points);
}

int DWGameBoard::AddScore(int points) {
    const BattleEffects* effects = game.GetBattleEffects();
    const double scaled = static_cast<float>(points) * (effects ? effects->GetScoreMultiplier() : 1);
    // The upper limit is the room left below the largest int, so the sum cannot overflow, and a
    // negative product becomes 0, so the score never falls. Fractions are cut off: 15 points at a
    // factor of 1.5 add 22.
    const int added = static_cast<int>(std::clamp<double>(scaled, 0, std::numeric_limits<int>::max() - score));
    score += added;
    return added;
}

void DWGameBoard::Assemble(const PZGameBlock& block) {
    const int index = GetCurrentActiveAssemblePiecesGoal();
    if (index < 0) return;
    // The goal is not completed, so its count is below the number of its pieces and the index is
    // in range. Only the piece that is due counts: for A, B, A, a B destroyed first changes
    // nothing.
    const BlockTemplate* due = GetGoals()[index].assembledPieces[assembledCounts[index]].blockTemplate;
    if (!due || !block.MatchesType(due->gemType, due->obstacleType)) return;
    ++assembledCounts[index];
    RecordCollected(index, block.GetCell(), block.GetLook());
}

void DWGameBoard::RecordCollected(int goalIndex, CellIndex cell, const BoardLook& look) {
    BoardChange& change = Record(BoardChange::Kind::Collected, cell);
    change.value = goalIndex;
    // The look is copied into the entry, which therefore does not depend on the piece or tile
    // staying alive.
    change.look = look;
}
