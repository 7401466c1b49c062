#pragma once

#include "battle/board/rules/core/CellSet.h"
#include "engine/base/Math.h"

struct BoardTemplate;

/// Where the cells of one board lie in its view, whose origin is their middle. A place is a column and a row, and may
/// lie between cells.
class BoardGeometry {
public:
    /// The size of a cell in the pictures of pieces.
    static constexpr float drawnCellSize = 64;

    BoardGeometry() = default;
    /// As large as fits into `room`, up to `largestCell`.
    BoardGeometry(CellSet inside, Vec2 room, float largestCell);

    static Vec2 GetPlace(CellIndex cell) { return {GetColumn(cell), GetRow(cell)}; }
    /// The mean place of at least one cell.
    static Vec2 GetMiddle(CellSet cells);
    /// In cells; one by one without a template.
    static Vec2 GetSpan(const BoardTemplate* boardTemplate);

    CellSet GetInsideCells() const { return inside; }
    float GetCellSize() const { return cellSize; }
    Vec2 GetFirstPlace() const { return first; }
    Vec2 GetLastPlace() const { return last; }
    Vec2 GetMiddlePlace() const { return (first + last) / 2.f; }
    Vec2 GetSize() const { return (last - first + 1.f) * cellSize; }

    /// The middle of a cell, or of a large piece whose top left cell is there.
    Vec2 GetPoint(Vec2 place, const BoardTemplate* boardTemplate = nullptr) const;
    /// `noCell` outside the cells that can hold a piece.
    CellIndex FindCell(Vec2 point) const;
    /// How much of a falling piece at this place is over the board, from 0 to 1.
    float GetCoverage(Vec2 place) const;

private:
    CellSet inside;
    float cellSize = 1;
    Vec2 first{0};
    Vec2 last{0};
};
