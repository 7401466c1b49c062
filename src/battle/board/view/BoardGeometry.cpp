/*
 * Fits a board into its room and converts between places, counted in columns and rows downwards,
 * and points, measured upwards from the board's middle. `GetPoint` and `FindCell` undo each other
 * for single cells, so both must use the same middle and flipped y.
 */
#include "battle/board/view/BoardGeometry.h"

#include "battle/board/rules/level/BoardTemplate.h"

BoardGeometry::BoardGeometry(CellSet inside, Vec2 room, float largestCell) : inside(inside) {
    // Starting from a real cell keeps the initial (0, 0) from stretching the bounds.
    if (!inside.IsEmpty()) first = last = GetPlace(inside.GetFirst());
    for (const CellIndex cell : inside) {
        first = glm::min(first, GetPlace(cell));
        last = glm::max(last, GetPlace(cell));
    }
    const Vec2 fitting = room / (last - first + 1.f);
    // An even size puts every edge on a whole unit.
    cellSize = 2 * std::floor(std::min({fitting.x, fitting.y, largestCell}) / 2);
}

Vec2 BoardGeometry::GetMiddle(CellSet cells) {
    Vec2 sum(0);
    for (const CellIndex cell : cells) sum += GetPlace(cell);
    return sum / static_cast<float>(cells.GetCount());
}

Vec2 BoardGeometry::GetSpan(const BoardTemplate* boardTemplate) {
    return boardTemplate ? Vec2(boardTemplate->width, boardTemplate->height) : Vec2(1);
}

Vec2 BoardGeometry::GetPoint(Vec2 place, const BoardTemplate* boardTemplate) const {
    // A 2 by 2 piece at (2, 3) has its middle at (2.5, 3.5).
    return (place + (GetSpan(boardTemplate) - 1.f) / 2.f - GetMiddlePlace()) * Vec2(cellSize, -cellSize);
}

CellIndex BoardGeometry::FindCell(Vec2 point) const {
    const Int2 place = glm::round(point / Vec2(cellSize, -cellSize) + GetMiddlePlace());
    const CellIndex cell = CellAt(place.x, place.y);
    return inside.Contains(cell) ? cell : noCell;
}

float BoardGeometry::GetCoverage(Vec2 place) const {
    const int row = static_cast<int>(std::floor(place.y));
    const auto covers = [&](int someRow) {
        const bool isInside = inside.Contains(CellAt(static_cast<int>(std::floor(place.x)), someRow)) ||
                              inside.Contains(CellAt(static_cast<int>(std::ceil(place.x)), someRow));
        return isInside ? 1.f : 0.f;
    };
    // Blends the two rows that the piece straddles. At y = -0.25 above an inside cell of row 0,
    // row -1 counts 0 and row 0 counts 1, which gives 0.75.
    return glm::mix(covers(row), covers(row + 1), glm::fract(place.y));
}
