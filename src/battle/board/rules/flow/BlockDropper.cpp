#include "battle/board/rules/flow/BlockDropper.h"

#include <algorithm>
#include <cmath>

#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/core/PZGameBoard.h"
#include "battle/board/rules/flow/BoardTimeline.h"
#include "battle/board/rules/level/BoardTimes.h"
#include "battle/board/rules/level/LevelBoardDef.h"

namespace {

/// By the rows that a piece falls. None starts further above the board than that.
const auto fallTimes = [] {
    std::array<double, 64> times;
    for (size_t rows = 0; rows < times.size(); ++rows) {
        times[rows] = BoardTimeline::RoundUp(std::sqrt(2 * static_cast<double>(rows) / fallGravity));
    }
    return times;
}();

}  // namespace

void BlockDropper::DropBlocks() {
    // Only slides and large pieces can wait for what a later column does.
    if (!allowDiagonalDropping && board.GetNonGems().IsEmpty()) {
        RunPass(Pass::Any);
        return;
    }
    for (bool hasMoved = true; hasMoved;) {
        hasMoved = RunPass(Pass::Any);
        if (allowDiagonalDropping && RunPass(Pass::DiagonalOnly)) hasMoved = true;
    }
}

void BlockDropper::DropIn(PZGameBlock& block) {
    const int column = GetColumn(block.cell);
    const int width = block.blockTemplate->width;
    const double now = board.GetTime();
    int ceiling = board.GetLevel().topRow;
    for (int x = column; x < column + width; ++x) {
        const double seconds = std::min(now - lastEntries[x].startTime, fallTimes.back());
        ceiling = std::min(ceiling, lastEntries[x].startRow + static_cast<int>(fallGravity * seconds * seconds / 2));
    }
    const int startRow = ceiling - block.blockTemplate->height;
    std::fill_n(&lastEntries[column], width, Fall{startRow, now});
    DropIn(block, startRow);
}

void BlockDropper::DropIn(PZGameBlock& block, int startRow) {
    block.isShown = true;
    block.fallStartRow = startRow;
    block.fallStartTime = board.GetTime();
    Land(block, block.cell);
    BoardChange& change = board.Record(BoardChange::Kind::Entered, block);
    change.from = noCell;
    change.to = block.cell;
    change.startRow = static_cast<float>(startRow);
    change.endTime = block.landingTime;
}

CellSet BlockDropper::GetBottomDestroyedBlocks() const {
    return (board.GetCellsOf(GemType::Obstacle) - board.GetImmovableCells()).Where([&](CellIndex cell) {
        const auto& obstacle = static_cast<const PZGameBlockObstacle&>(*board.GetBlock(cell));
        if (!obstacle.weaknesses.destroyWhenAtBottom) return false;
        const BlockTemplate& blockTemplate = obstacle.GetTemplate();
        const CellSet room = board.GetRoomFor(blockTemplate) & board.GetInsideCells();
        return FindCellBelow(blockTemplate, cell, room) == noCell && FindCellAside(blockTemplate, cell, room) == noCell;
    });
}

// Columns from left to right, each from the bottom up. The diagonal pass ends with its first slide, so that what
// lay above falls straight first.
bool BlockDropper::RunPass(Pass pass) {
    CellSet arrived;
    const int gridWidth = board.GetLevel().gridWidth;
    for (int column = 0; column < gridWidth; ++column) {
        const CellSet own = GetColumnCells(column);
        const CellSet reach = allowDiagonalDropping ? own | own.MovedLeft() | own.MovedRight() : own;
        const CellSet holes = board.GetEmptyCells() & reach;
        if (holes.IsEmpty()) continue;

        const CellSet loose = board.GetHomeCells() - board.GetImmovableCells() - arrived;
        for (CellIndex cell = (GetRow(holes.GetLast()) - 1) * rowStride + column; cell >= 0; cell -= rowStride) {
            if (!loose.Contains(cell)) continue;
            PZGameBlock& block = *board.GetBlock(cell);
            if (!block.canBeDropped || !DropBlock(block, pass)) continue;
            if (pass == Pass::DiagonalOnly) return true;
            arrived |= CellSet::Of(block.cell);
        }
    }
    return !arrived.IsEmpty();
}

bool BlockDropper::DropBlock(PZGameBlock& block, Pass pass) {
    const BlockTemplate& blockTemplate = *block.blockTemplate;
    CellSet free = board.GetEmptyCells();
    if (blockTemplate.IsLarge()) free = (free | block.GetCells()) & board.GetRoomFor(blockTemplate);

    CellIndex cell = block.cell;
    while (true) {
        const CellIndex top = cell;
        while (pass == Pass::Any) {
            const CellIndex below = FindCellBelow(blockTemplate, cell, free);
            if (below == noCell) break;
            cell = below;
        }
        if (cell != top) RecordFall(block, top, cell);
        const CellIndex aside = FindCellAside(blockTemplate, cell, free);
        if (aside == noCell) break;
        RecordFall(block, cell, aside);
        cell = aside;
    }
    if (cell == block.cell) return false;
    board.Lift(block);
    board.Place(block, cell);
    if (blockTemplate.blockType != BlockType::Gem) block.OnFell();
    return true;
}

CellIndex BlockDropper::FindCellBelow(const BlockTemplate& blockTemplate, CellIndex cell, CellSet free) const {
    const CellSet passThrough = board.GetPassThroughCells();
    for (CellIndex below = cell + rowStride; below < cellIndexCount; below += rowStride) {
        const CellSet covered = blockTemplate.shape.MovedTo(below);
        if (!(free | passThrough).Contains(covered)) break;
        if (!covered.Overlaps(passThrough)) return below;
    }
    return noCell;
}

CellIndex BlockDropper::FindCellAside(const BlockTemplate& blockTemplate, CellIndex cell, CellSet free) const {
    if (!allowDiagonalDropping) return noCell;
    for (const CellIndex aside : {cell + rowStride - 1, cell + rowStride + 1}) {
        if (free.Contains(blockTemplate.shape.MovedTo(aside))) return aside;
    }
    return noCell;
}

void BlockDropper::RecordFall(PZGameBlock& block, CellIndex from, CellIndex to) {
    if (block.landingTime <= board.GetTime()) {
        block.fallStartRow = GetRow(from);
        block.fallStartTime = board.GetTime();
    }
    Land(block, to);
    BoardChange& change = board.Record(BoardChange::Kind::Fell, from);
    change.piece = block.serial;
    change.to = to;
    change.endTime = block.landingTime;
}

void BlockDropper::Land(PZGameBlock& block, CellIndex cell) {
    const size_t rows = std::min<size_t>(GetRow(cell) - block.fallStartRow, fallTimes.size() - 1);
    double time = block.fallStartTime + fallTimes[rows];
    const CellIndex below = cell + block.blockTemplate->height * rowStride;
    if (board.GetOccupiedCells().Contains(below)) time = std::max(time, board.GetBlock(below)->landingTime);
    block.landingTime = std::max(block.landingTime, time);
    block.restTime = std::max(block.restTime, block.landingTime);
    board.restTime = std::max(board.restTime, block.restTime);
}
