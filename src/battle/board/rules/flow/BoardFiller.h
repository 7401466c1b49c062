#pragma once

#include <vector>

#include "battle/board/rules/flow/PZGameBlockSpawner.h"

class PZGameBoard;

/// Brings new pieces into the empty cells that can be reached from above, bottom row first.
class BoardFiller {
public:
    /// A piece that comes with a later fill. It has been on the board before, or waits in a hidden row.
    struct BlockRespawnInfo {
        /// Null leaves the choice to the spawner.
        const BlockTemplate* blockTemplate = nullptr;
        /// -1 for any.
        int column = -1;
        int row = -1;
        /// What the level file says of this piece, or null.
        const JsonObject* keys = nullptr;
    };

    BoardFiller(PZGame& game, PZGameBoard& board);
    void CopyFrom(const BoardFiller& original);

    /// The start of a level: no match lies ready in swap mode, at least one does in tap mode.
    void FillFirstTime();
    /// After a drop. False when nothing came.
    bool Refill();
    /// Throws all coloured gems away and brings new ones.
    void ReplaceColoredGems();
    void QueueBlockRespawn(BlockRespawnInfo info) { blockRespawnQueue.push_back(info); }

private:
    enum class Occasion { Refill, FirstTime, Replacement };

    CellSet GetReachableCells(CellSet transparent) const;
    bool Fill(CellSet free, Occasion occasion);
    void FillUnseen(CellSet free, Occasion occasion);
    PZGameBlock* CreateBlock(const PZGameBlockSpawner::Request& request, Occasion occasion);
    void QueueHiddenRows();
    PZGameBlock* CreateRespawn(const PZGameBlockSpawner::Request& request);
    PZGameBlock* CreateFromSpawner(const PZGameBlockSpawner::Request& request);
    void EnsureMatch(CellSet fresh);
    void ForcePotentialMatch();
    void DropInAll(CellSet cells);
    void ShowTiles();

    PZGame& game;
    PZGameBoard& board;
    std::vector<PZGameBlockSpawner> spawners;
    std::vector<BlockRespawnInfo> blockRespawnQueue;
};
