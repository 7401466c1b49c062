#include "battle/board/rules/powers/CellSelection.h"

#include <algorithm>

CellSelection::CellSelection(CellSet boardCells, Shape shape, int selectCount, int areaWidth, int areaHeight)
    : boardCells(boardCells),
      shape(shape),
      selectCount(shape == Shape::Area ? std::min(selectCount, 1) : selectCount),
      areaWidth(areaWidth),
      areaHeight(areaHeight) {}

void CellSelection::Toggle(CellIndex cell) {
    if (!boardCells.Contains(cell)) return;
    const bool wasPicked = std::erase_if(picks, [cell](CellSet pick) { return pick.Contains(cell); }) > 0;
    if (!wasPicked && !IsComplete()) picks.push_back(GetPick(cell) & boardCells);
}

CellSet CellSelection::GetPick(CellIndex cell) const {
    if (shape == Shape::Cells) return CellSet::Of(cell);
    if (shape == Shape::Rows) return GetRowCells(GetRow(cell));
    if (shape == Shape::Columns) return GetColumnCells(GetColumn(cell));

    // An area starts at the cell, and moves left and up as far as it must to stay on the board.
    const CellIndex first = boardCells.GetFirst();
    CellIndex last = first;
    for (const CellIndex other : boardCells) last = std::max(last, other);
    const int left = std::max(std::min(GetColumn(cell), GetColumn(last) + 1 - areaWidth), GetColumn(first));
    const int top = std::max(std::min(GetRow(cell), GetRow(last) + 1 - areaHeight), GetRow(first));
    return CellSet::OfArea(left, top, areaWidth, areaHeight);
}

CellSet CellSelection::GetCells() const {
    CellSet cells;
    for (const CellSet pick : picks) cells |= pick;
    return cells;
}

std::vector<CellIndex> CellSelection::GetFirstCells() const {
    std::vector<CellIndex> cells;
    for (const CellSet pick : picks) cells.push_back(pick.GetFirst());
    return cells;
}

bool CellSelection::IsComplete() const {
    return std::ssize(picks) >= selectCount || GetCells() == boardCells;
}
