#include "battle/board/view/BoardFrame.h"

#include "engine/templates/Fields.h"

COMPONENT(BoardFrame);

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
    for (const Band& band : bands) {
        for (const CellIndex cell : geometry.GetInsideCells()) AddBand(mesh, band, cell);
    }
    for (const CellIndex cell : geometry.GetInsideCells()) {
        mesh.Add(GetSquare(cell), Sprite::GetWhitePatch(), squareColors[(GetColumn(cell) + GetRow(cell)) % 2]);
    }
    const Vec2 span = geometry.GetLastPlace() - geometry.GetFirstPlace() + 1.f;
    const bool hasNoHoles = geometry.GetInsideCells().GetCount() == static_cast<int>(span.x * span.y);
    if (hasNoHoles) mesh.SetOpaqueRect({-geometry.GetSize() / 2.f, geometry.GetSize()});
}

Rect BoardFrame::GetSquare(CellIndex cell) const {
    return Rect{geometry.GetPoint(BoardGeometry::GetPlace(cell))}.Grow(geometry.GetCellSize() / 2);
}

void BoardFrame::AddBand(CanvasMesh& mesh, const Band& band, CellIndex cell) const {
    const auto isOpen = [&](Int2 side) {
        return !geometry.GetInsideCells().Contains(OffsetCell(cell, side.x, -side.y));
    };
    const Vec2 center = GetSquare(cell).GetCenter() + Vec2(0, band.lift);
    const float half = geometry.GetCellSize() / 2;
    for (const Int2 side : {Int2(1, 0), Int2(0, 1), Int2(-1, 0), Int2(0, -1)}) {
        if (!isOpen(side)) continue;
        const Int2 nextSide{-side.y, side.x};
        const Vec2 corner = center + Vec2(side + nextSide) * half;
        const Vec2 otherCorner = center + Vec2(side - nextSide) * half;
        const Vec2 across = Vec2(side) * band.width;
        mesh.Add(Rect::FromCorners(corner - across, otherCorner + across), Sprite::GetWhitePatch(), band.color);
        if (isOpen(nextSide)) mesh.Add(Rect{corner}.Grow(band.width), disc->GetPatch(Vec2(2 * band.width)), band.color);
    }
}
