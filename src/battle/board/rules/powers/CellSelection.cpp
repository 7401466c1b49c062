/*
 * Keeps a player's picks as sets of cells, one set for each pick. Toggle drops the pick that
 * covers a cell, or else adds the cells that GetReach finds for the shape. The limit counts picks,
 * not cells.
 */
#include "battle/board/rules/powers/CellSelection.h"

#include <algorithm>

CellSelection::CellSelection(CellSet boardCells, Shape shape, int selectCount, int areaWidth, int areaHeight)
    : pickable(boardCells),
      boardCells(boardCells),
      shape(shape),
      selectCount(shape == Shape::Area ? std::min(selectCount, 1) : selectCount),
      areaWidth(areaWidth),
      areaHeight(areaHeight) {}

bool CellSelection::Toggle(CellIndex cell) {
    // Taking back comes before the other tests, so a full selection can still be changed.
    if (std::erase_if(picks, [cell](CellSet pick) { return pick.Contains(cell); }) > 0) return true;
    if (!pickable.Contains(cell) || IsComplete()) return false;
    picks.push_back(GetReach(cell));
    return true;
}

int CellSelection::GetSelectCount() const {
    int count = 0;
    // Counts greedily: with a limit of 3 rows and pickable cells in only 2 rows it gives 2, so the
    // selection can still become complete.
    for (CellSet left = pickable; !left.IsEmpty() && count < selectCount; ++count) left -= GetReach(left.GetFirst());
    return count;
}

CellSet CellSelection::GetReach(CellIndex cell) const {
    if (!pickable.Contains(cell)) return {};
    if (shape == Shape::Cells) return CellSet::Of(cell);
    if (shape == Shape::Rows) return GetRowCells(GetRow(cell)) & boardCells;
    return (shape == Shape::Columns ? GetColumnCells(GetColumn(cell)) : GetArea(cell)) & boardCells;
}

// An area starts at the cell, and moves left and up as far as it must to stay on the board.
CellSet CellSelection::GetArea(CellIndex cell) const {
    const CellIndex first = boardCells.GetFirst();
    const CellIndex last = boardCells.GetLast();
    // On columns 0 to 7, an area 3 wide at column 7 starts at min(7, 8 - 3) = 5 and covers 5 to 7.
    const int left = std::max(std::min(GetColumn(cell), GetColumn(last) + 1 - areaWidth), GetColumn(first));
    const int top = std::max(std::min(GetRow(cell), GetRow(last) + 1 - areaHeight), GetRow(first));
    return CellSet::OfArea(left, top, areaWidth, areaHeight);
}
