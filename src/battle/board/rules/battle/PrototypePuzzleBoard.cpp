/*
 * Picks three neighbouring cells to pose as a match, without testing that their gems are alike.
 */
#include "battle/board/rules/battle/PrototypePuzzleBoard.h"

#include "engine/base/Log.h"

PrototypePuzzleBoard::Triple PrototypePuzzleBoard::GetFakeMatch(ProtoGemEnum forceGemType, BoardRandom& random) const {
    // A corner has no line that runs on to both sides of it, so it cannot be the middle.
    constexpr CellSet withoutCorners = CellSet::OfArea(1, 0, size - 2, size) | CellSet::OfArea(0, 1, size, size - 2);
    const CellIndex middle = random.PickCell(withoutCorners.Where([&](CellIndex cell) {
        return forceGemType == ProtoGemEnum::None || gems[GetRow(cell)][GetColumn(cell)] == forceGemType;
    }));
    if (middle == noCell) Throw("No gem of that type can be the middle of a match");
    return GetNeighborGems(middle);
}

PrototypePuzzleBoard::Triple PrototypePuzzleBoard::GetNeighborGems(CellIndex cell) {
    // Stepping sideways from column 0 or 6 would leave the board. The cell must not be a corner.
    const int step = GetColumn(cell) == 0 || GetColumn(cell) == size - 1 ? rowStride : 1;
    return {cell - step, cell, cell + step};
}
