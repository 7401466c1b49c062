/*
 * Records where the object has been as marks in the world and draws them as a ribbon that narrows
 * with age. `Advance` ages, drops and adds marks; `BuildMesh` brings them back into the object's
 * space.
 */
#include "engine/effects/Trail.h"

#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(Trail);

void Trail::Describe(Fields& f) {
    Emitter::Describe(f);
    FIELDS(f, lifetime, width);
    ACTIONS(f, Play, Stop);
}

void Trail::Clear() {
    marks.clear();
    MarkMeshDirty();
}

void Trail::Advance(float seconds) {
    for (Mark& mark : marks) mark.age += seconds;
    std::erase_if(marks, [this](const Mark& mark) { return mark.age >= lifetime; });
    const Vec3 position = GetTransform().GetPosition();
    // No mark is put on top of the last one, which would give a piece of no length.
    if (emitting && (marks.empty() || marks.back().position != position)) marks.push_back({position, 0, startColor});
}

void Trail::BuildMesh(CanvasMesh& mesh) {
    points.clear();
    for (const Mark& mark : marks) {
        const Vec2 position = GetTransform().InverseTransformPoint(mark.position);
        // With a lifetime of 0.3 and a width of 24, a mark of age 0.15 is 12 wide.
        points.push_back({position, width * (1 - mark.age / lifetime), mark.color * GetOpaqueColor()});
    }
    AddRibbon(mesh, points, sprite.get(), width);
}
