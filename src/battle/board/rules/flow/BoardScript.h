#pragma once

#include <functional>
#include <span>
#include <vector>

#include "battle/board/rules/core/BoardChange.h"

class BoardRandom;
class PZGameBoard;

/// How tutorials and scripted battles steer a board: the colours that come next, where random picks land, and the one
/// move that is allowed.
class BoardScript {
public:
    /// The gems that come after one side makes one swap in one of its turns.
    struct ForcedGemsAfterMoveInfo {
        int teamIndex = 0;
        int turnIndex = 0;
        CellIndex from = noCell;
        CellIndex to = noCell;
        bool reversible = false;
        std::vector<GemType> spawnedGems;
    };

    /// The next fill of the whole board trades two colours so that its first move has this one.
    GemType forcePotentialMatchGemType = GemType::None;

    /// New gems have this colour until `isDone` agrees, in the turns of that player or, with -1, of both.
    void ForceSpawnGemType(GemType gemType, std::function<bool()> isDone = {}, int playerIndex = -1);
    void QueueSpawnedGemType(GemType gemType) { gemSpawnQueue.push_back(gemType); }
    void ClearGemSpawnQueue() { gemSpawnQueue.clear(); }
    /// `None` when the spawner is free to choose.
    GemType TakeNextGemType(int playerIndex);

    void QueueForcedGemsAfterMove(ForcedGemsAfterMoveInfo info) { forcedGemsAfterMove.push_back(std::move(info)); }
    void ClearForcedGemsAfterMoveList() { forcedGemsAfterMove.clear(); }
    void OnSwapBlocks(CellIndex from, CellIndex to, int teamIndex, int turnIndex);

    void QueueForcePickGridCell(CellIndex cell) { forcePickedGridCells.push_back(cell); }
    void ClearForcePickedGridCells() { forcePickedGridCells.clear(); }
    /// The next queued cell when it is one of `cells`, else any of them.
    CellIndex PickRandomGridCell(CellSet cells, BoardRandom& random);

    /// Until a move is made, only the pieces in these cells answer to touch. False when there is none.
    bool ForcePlayMove(const PZGameBoard& board, std::span<const CellIndex> cells, bool onlyAllowTappingOnFirst);
    void CancelForcedMove() { forcedPlayBlocks.clear(); }
    bool IsForcingMove() const { return !forcedPlayBlocks.empty(); }
    const std::vector<BlockSerial>& GetForcedMoveBlocks() const { return forcedPlayBlocks; }
    bool AllowsTouching(BlockSerial block) const;

private:
    GemType forceGemType = GemType::None;
    std::function<bool()> isForcingDone;
    int forceGemTypePlayerIndex = -1;
    std::vector<GemType> gemSpawnQueue;
    std::vector<ForcedGemsAfterMoveInfo> forcedGemsAfterMove;
    std::vector<CellIndex> forcePickedGridCells;
    std::vector<BlockSerial> forcedPlayBlocks;
    bool onlyAllowTappingOnFirstGridCell = false;
};
