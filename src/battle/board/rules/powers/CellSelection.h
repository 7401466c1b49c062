#pragma once

#include <vector>

#include "battle/board/rules/core/CellSet.h"

/// The cells that a player has picked for an effect that takes several cells, rows or columns, or one area.
class CellSelection {
public:
    enum class Shape { Cells, Rows, Columns, Area };

    /// `selectCount` limits the cells, rows or columns. There is never more than one area.
    CellSelection(CellSet boardCells, Shape shape, int selectCount, int areaWidth = 1, int areaHeight = 1);

    /// Takes away the pick that holds this cell, or else picks it while the limit allows.
    void Toggle(CellIndex cell);
    void Clear() { picks.clear(); }

    CellSet GetCells() const;
    /// The first cell of each pick, in the order of picking.
    std::vector<CellIndex> GetFirstCells() const;
    /// Whether the limit is reached, or nothing is left to pick.
    bool IsComplete() const;

private:
    CellSet GetPick(CellIndex cell) const;

    CellSet boardCells;
    Shape shape;
    int selectCount;
    int areaWidth;
    int areaHeight;
    std::vector<CellSet> picks;
};
