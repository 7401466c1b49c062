#pragma once

#include <vector>

#include "battle/board/rules/flow/PZGameBlockSpawner.h"

class PZGameBoard;

/// Brings new pieces into the empty cells that can be reached from above, bottom row first.
class BoardFiller {
public:
    BoardFiller(PZGame& game, PZGameBoard& board);
    void CopyFrom(const BoardFiller& original);

    /// The start of a level: no match lies ready in swap mode, at least one does in tap mode.
    void FillFirstTime();
    /// After a drop. False when nothing came.
    bool Refill();
    /// Throws all coloured gems away and brings new ones.
    void ReplaceColoredGems();

private:
    enum class Occasion { Refill, FirstTime, Replacement };

    CellSet GetReachableCells(CellSet transparent) const;
    bool Fill(CellSet free, Occasion occasion);
    void FillUnseen(CellSet free, Occasion occasion);
    PZGameBlock* CreateBlock(const PZGameBlockSpawner::Request& request, Occasion occasion);
    PZGameBlock* CreateFromHiddenRows(const PZGameBlockSpawner::Request& request);
    PZGameBlock* CreateFromSpawner(const PZGameBlockSpawner::Request& request);
    void EnsureMatch(CellSet fresh);
    void ForcePotentialMatch();
    void DropInAll(CellSet cells);
    void ShowTiles();

    PZGame& game;
    PZGameBoard& board;
    std::vector<PZGameBlockSpawner> spawners;
    /// The cells of the hidden rows that have not come in yet, the lowest row first.
    std::vector<CellIndex> hiddenCells;
};
