#include "battle/board/view/marks/CellVeil.h"

#include "engine/canvas/Sprite.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(CellVeil);

namespace {

constexpr float darknessPerSecond = 4;
constexpr float inkWidth = 9;
constexpr float outlineWidth = 4;
constexpr std::array veiledSides{Int2(1, 0), Int2(0, 1), Int2(-1, 0), Int2(0, -1)};

}  // namespace

void CellVeil::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, inkColor, outlineColor);
}

void CellVeil::Show(const BoardGeometry& newGeometry, const Darkness& darkness, CellSet newOutlined) {
    geometry = newGeometry;
    wanted = darkness;
    outlined = newOutlined;
    GetObject().SetActive(true);
    MarkMeshDirty();
}

void CellVeil::Clear() {
    wanted = shown = {};
    outlined = {};
    GetObject().SetActive(false);
}

void CellVeil::OnFrame() {
    if (shown == wanted) {
        if (outlined.IsEmpty() && shown == Darkness{}) Clear();
        return;
    }
    const float step = darknessPerSecond * World::GetClock().GetFrameTime();
    for (CellIndex cell = 0; cell < cellIndexCount; ++cell) {
        shown[cell] = std::clamp(wanted[cell], shown[cell] - step, shown[cell] + step);
    }
    MarkMeshDirty();
}

void CellVeil::BuildMesh(CanvasMesh& mesh) {
    for (const CellIndex cell : geometry.GetInsideCells()) {
        if (shown[cell] == 0) continue;
        const Rect square = Rect{geometry.GetPoint(BoardGeometry::GetPlace(cell))}.Grow(geometry.GetCellSize() / 2);
        mesh.Add(square, Sprite::GetWhitePatch(), GetColor().WithAlpha(shown[cell]));
    }
    AddOutline(mesh, inkWidth, inkColor);
    AddOutline(mesh, outlineWidth, outlineColor);
}

void CellVeil::AddOutline(CanvasMesh& mesh, float width, Color lineColor) const {
    for (const CellIndex cell : outlined) {
        for (const Int2 side : veiledSides) {
            if (outlined.Contains(OffsetCell(cell, side.x, side.y))) continue;
            const Vec2 middle = BoardGeometry::GetPlace(cell) + Vec2(side) / 2.f;
            const Vec2 along = Vec2(side.y, side.x) / 2.f;
            const Rect edge = Rect::FromCorners(geometry.GetPoint(middle - along), geometry.GetPoint(middle + along));
            mesh.Add(edge.Grow(width / 2), Sprite::GetWhitePatch(), lineColor);
        }
    }
}
