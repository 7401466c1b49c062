/*
 * Builds the mesh of the board's ground and frame from the set of inside cells. Each band is laid
 * as discs on outer corners and strips along open sides, straddling the outline; the squares come
 * last and cover the inner halves. A new geometry only marks the mesh dirty, and `BuildMesh` then
 * works from the stored copy.
 */
#include "battle/board/view/BoardFrame.h"

#include "engine/templates/Fields.h"

COMPONENT(BoardFrame);

namespace {

constexpr std::array sides{Int2(1, 0), Int2(0, 1), Int2(-1, 0), Int2(0, -1)};

// A quarter turn, (1, 0) to (0, 1), which matches the order of `sides`.
Int2 GetNext(Int2 side) {
    return {-side.y, side.x};
}

}  // namespace

void BoardFrame::Band::Describe(Fields& f) {
    FIELDS(f, width, color, lift);
}

void BoardFrame::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, bands, squareColors, disc);
}

void BoardFrame::SetGeometry(const BoardGeometry& value) {
    geometry = value;
    MarkMeshDirty();
}

void BoardFrame::BuildMesh(CanvasMesh& mesh) {
    // A band is finished for all cells before the next begins; otherwise a wide band of a later
    // cell would cover a narrow one of its neighbour.
    for (const Band& band : bands) {
        for (const CellIndex cell : geometry.GetInsideCells()) AddCorners(mesh, band, cell);
        for (const CellIndex cell : geometry.GetInsideCells()) AddEdges(mesh, band, cell);
    }
    for (const CellIndex cell : geometry.GetInsideCells()) {
        mesh.Add(GetSquare(cell), Sprite::GetWhitePatch(), squareColors[(GetColumn(cell) + GetRow(cell)) % 2]);
    }
    const Vec2 span = geometry.GetLastPlace() - geometry.GetFirstPlace() + 1.f;
    // Places from (0, 0) to (7, 6) span 8 by 7, so only 56 inside cells fill the rectangle. With
    // fewer, something behind shows through and no opaque area may be declared.
    const bool hasNoHoles = geometry.GetInsideCells().GetCount() == static_cast<int>(span.x * span.y);
    if (hasNoHoles) mesh.SetOpaqueRect({-geometry.GetSize() / 2.f, geometry.GetSize()});
}

Rect BoardFrame::GetSquare(CellIndex cell) const {
    return Rect{geometry.GetPoint(BoardGeometry::GetPlace(cell))}.Grow(geometry.GetCellSize() / 2);
}

bool BoardFrame::IsOpen(CellIndex cell, Int2 side) const {
    // Sides point up with positive y while rows count downwards, hence the minus.
    return !geometry.GetInsideCells().Contains(OffsetCell(cell, side.x, -side.y));
}

Vec2 BoardFrame::GetCorner(const Band& band, CellIndex cell, Int2 direction) const {
    return GetSquare(cell).GetCenter() + Vec2(0, band.lift) + Vec2(direction) * geometry.GetCellSize() / 2.f;
}

void BoardFrame::AddCorners(CanvasMesh& mesh, const Band& band, CellIndex cell) const {
    for (const Int2 side : sides) {
        // Only where two adjoining sides are open does the outline turn outwards and need
        // rounding.
        if (!IsOpen(cell, side) || !IsOpen(cell, GetNext(side))) continue;
        const Rect around = Rect{GetCorner(band, cell, side + GetNext(side))}.Grow(band.width);
        mesh.Add(around, disc->GetPatch(around.size), band.color);
    }
}

void BoardFrame::AddEdges(CanvasMesh& mesh, const Band& band, CellIndex cell) const {
    // The edges are cut from the disc's solid middle, because a plain colour would cost each band two draw calls.
    TexturePatch solid = disc->GetPatch(Vec2(2 * band.width));
    solid.uv = {solid.GetUv(Vec2(0.5f)), Vec2(0)};
    for (const Int2 side : sides) {
        if (!IsOpen(cell, side)) continue;
        const Vec2 across = Vec2(side) * band.width;
        // For the right side of a cell of 64 and a width of 6, without lift, the strip runs from
        // (26, 32) to (38, -32) around the cell's middle.
        const Vec2 from = GetCorner(band, cell, side + GetNext(side)) - across;
        const Vec2 to = GetCorner(band, cell, side - GetNext(side)) + across;
        mesh.Add(Rect::FromCorners(from, to), solid, band.color);
    }
}
