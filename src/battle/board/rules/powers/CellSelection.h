#pragma once

#include <vector>

#include "battle/board/rules/core/CellSet.h"

inline CellSet Join(const std::vector<CellSet>& picks) {
    CellSet cells;
    for (const CellSet pick : picks) cells |= pick;
    return cells;
}

/// The cells that a player has picked for an effect that takes several cells, rows or columns, or one area.
class CellSelection {
public:
    enum class Shape { Cells, Rows, Columns, Area };

    /// The cells at which a pick may be made. They are all cells of the board unless the effect narrows them.
    CellSet pickable;

    /// `selectCount` limits the cells, rows or columns. There is never more than one area.
    CellSelection(CellSet boardCells, Shape shape, int selectCount, int areaWidth = 1, int areaHeight = 1);

    /// Takes away the pick that holds this cell, or else picks it while the limit allows. Tells whether it did either.
    bool Toggle(CellIndex cell);
    void Clear() { picks.clear(); }

    Shape GetShape() const { return shape; }
    /// How many picks are wanted: the limit, or as many as there are to make.
    int GetSelectCount() const;
    /// The cells that a pick at this cell would take; none where no pick may be made.
    CellSet GetReach(CellIndex cell) const;
    /// The cells of each pick, in the order of picking.
    const std::vector<CellSet>& GetPicks() const { return picks; }
    CellSet GetCells() const { return Join(picks); }
    bool IsComplete() const { return std::ssize(picks) >= GetSelectCount(); }

private:
    CellSet GetArea(CellIndex cell) const;

    CellSet boardCells;
    Shape shape;
    int selectCount;
    int areaWidth;
    int areaHeight;
    std::vector<CellSet> picks;
};
