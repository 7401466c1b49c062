#pragma once

#include <array>

#include "battle/board/rules/core/CellSet.h"

class PZGameBlock;
class PZGameBoard;
struct BlockTemplate;

/// Gravity. A drop is computed at once: each piece is in its new cell and knows when it will have landed there.
class BlockDropper {
public:
    BlockDropper(PZGameBoard& board, bool allowDiagonalDropping)
        : board(board), allowDiagonalDropping(allowDiagonalDropping) {}

    bool AllowsDiagonalDropping() const { return allowDiagonalDropping; }
    /// Lets every piece fall as far as it can.
    void DropBlocks();
    /// Shows a new piece falling in from above its column, behind those that came before it.
    void DropIn(PZGameBlock& block);
    void DropIn(PZGameBlock& block, int startRow);
    /// The obstacles that are collected at the bottom and have got there.
    CellSet GetBottomDestroyedBlocks() const;

private:
    struct Fall {
        int startRow = 0;
        double startTime = -1000;
    };

    enum class Pass { Any, DiagonalOnly };

    bool RunPass(Pass pass);
    bool DropBlock(PZGameBlock& block, Pass pass);
    CellIndex FindCellBelow(const BlockTemplate& blockTemplate, CellIndex cell, CellSet free) const;
    CellIndex FindCellAside(const BlockTemplate& blockTemplate, CellIndex cell, CellSet free) const;
    void RecordFall(PZGameBlock& block, CellIndex from, CellIndex to);
    void Land(PZGameBlock& block, CellIndex cell);

    PZGameBoard& board;
    bool allowDiagonalDropping;
    /// Of the last piece that came into each column.
    std::array<Fall, maxGridSize> lastEntries;
};
