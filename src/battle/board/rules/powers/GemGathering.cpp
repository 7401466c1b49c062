/*
 * Grows a region of cells that can take gems, and trades pieces so that collected gems fill such a
 * region. The order of the targets matters, since CollectBlocks uses them from the front until
 * there is a cell for each gem.
 */
#include "battle/board/rules/powers/GemGathering.h"

#include <algorithm>

#include "battle/board/rules/flow/PZGame.h"

namespace {

void Visit(CellIndex cell, CellIndex middle, CellSet& open, std::vector<CellIndex>& region) {
    if (!open.Contains(cell)) return;
    // Closed before the recursion, so no cell is listed twice. A neighbour can be closed by the
    // branch of an earlier one, which is why Visit tests `open` again on entry.
    open -= CellSet::Of(cell);
    region.push_back(cell);
    std::vector<CellIndex> neighbors = {cell - 1, cell + 1, cell - rowStride, cell + rowStride};
    std::erase_if(neighbors, [&](CellIndex neighbor) { return !open.Contains(neighbor); });
    std::ranges::stable_sort(neighbors, {}, [&](CellIndex neighbor) { return GetDistanceSquared(neighbor, middle); });
    for (const CellIndex neighbor : neighbors) Visit(neighbor, middle, open, region);
}

}  // namespace

CellSet GemGathering::GetValidCells(const PZGame& game) {
    const PZGameBoard& board = game.GetBoard();
    return board.GetEmptyCells() | (board.GetColoredGems() - board.GetShieldedCells() - board.GetImmovableCells());
}

std::vector<CellIndex> GemGathering::GetConnectedGridCellsForGatherGems(const PZGame& game, CellIndex start) {
    CellSet open = GetValidCells(game);
    std::vector<CellIndex> region;
    Visit(start, CellAt(game.GetLevel().gridWidth / 2, game.GetLevel().gridHeight / 2), open, region);
    return region;
}

void GemGathering::CollectBlocks(PZGame& game, CellSet collected, std::vector<CellIndex> targets,
                                 std::vector<CellIndex> extras) {
    PZGameBoard& board = game.GetBoard();
    const CellSet valid = GetValidCells(game);
    collected &= valid & board.GetOccupiedCells();

    // As many cells as there are gems: the targets first, then the extras.
    targets.insert(targets.end(), extras.begin(), extras.end());
    CellSet region;
    for (const CellIndex cell : targets) {
        // A cell that is not valid or is already in the region adds nothing and uses up no place.
        if (region.GetCount() < collected.GetCount()) region |= CellSet::Of(cell) & valid;
    }

    std::vector<CellIndex> outsiders;
    for (const CellIndex cell : collected - region) outsiders.push_back(cell);
    board.random.Shuffle(outsiders);
    std::vector<PZGameBoard::Move> moves;
    // There is a source for every target, as the region is no larger than `collected`: with 5 gems
    // and a region of 5 that already holds 2 of them, 3 outsiders go to 3 targets. A target that
    // was empty sends nothing back.
    for (const CellIndex target : region - collected) {
        const CellIndex source = outsiders.back();
        outsiders.pop_back();
        moves.push_back({board.GetBlock(source), target});
        if (PZGameBlock* displaced = board.GetBlock(target)) moves.push_back({displaced, source});
    }
    board.MoveBlocks(moves, BoardChange::Motion::Shuffle, game.GetTimes().shuffle);
}
