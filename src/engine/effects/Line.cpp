/*
 * Keeps the points it is given and turns them into a ribbon of constant width whenever the mesh is
 * built.
 */
#include "engine/effects/Line.h"

#include "engine/templates/Fields.h"

COMPONENT(Line);

void Line::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, sprite, points, width);
}

void Line::SetPoints(std::span<const Vec2> value) {
    points.assign(value.begin(), value.end());
    MarkMeshDirty();
}

void Line::BuildMesh(CanvasMesh& mesh) {
    // Clearing keeps the storage for the next build.
    ribbon.clear();
    for (const Vec2 point : points) ribbon.push_back({point, width, GetOpaqueColor()});
    AddRibbon(mesh, ribbon, sprite.get(), width);
}
