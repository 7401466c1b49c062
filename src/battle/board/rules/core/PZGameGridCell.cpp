/*
 * Converts between cells and their names, and decides whether a blow may hurt the piece or tile of
 * a cell, with an intact tile able to shield the piece.
 */
#include "battle/board/rules/core/PZGameGridCell.h"

#include "battle/board/rules/core/PZGameBlock.h"
#include "core/util/Strings.h"

std::string PZGameGridCell::GetGridCellString(CellIndex cell) {
    return {static_cast<char>('A' + GetColumn(cell)), static_cast<char>('1' + GetRow(cell))};
}

CellIndex PZGameGridCell::ParseGridCellString(std::string_view text) {
    const std::string name = ToUpper(Trim(text));
    // " c1 " becomes "C1", thus column 2 and row 0.
    return name.size() < 2 ? noCell : CellAt(name[0] - 'A', name[1] - '1');
}

bool PZGameGridCell::AllowDestroyBlock(const Hit& hit) const {
    return block && !Forbids(&TileTemplate::forbidsDestroying) && block->CanBeDestroyed(hit);
}

bool PZGameGridCell::AllowDestroyGridCell(DestroyType destroyType) const {
    // Goes through `GetTile` first because a destroyed tile still sits in `tile`.
    return GetTile() && tile->AllowDestroyGridCell(destroyType);
}

bool PZGameGridCell::WillBeDestroyedByAbility() const {
    return AllowDestroyGridCell(DestroyType::Ability) || (GetTile() && block && tile->IsWornBy(*block));
}
