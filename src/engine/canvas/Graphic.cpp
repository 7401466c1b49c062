/*
 * Holds the look that all graphics share and caches their quads. Setters report a change to the
 * object, but only what alters the quads themselves also marks the mesh as dirty. The rebuild
 * waits until `GetMesh` is called, so many changes in a row cost one build.
 */
#include "engine/canvas/Graphic.h"

#include "engine/graphics/Material.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

void Graphic::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, color, effect, flash, additive, material, raycastTarget, hitPadding);
}

template <class T>
void Graphic::Change(T& field, T value) {
    if (field == value) return;
    field = std::move(value);
    GetObject().MarkChanged();
}

void Graphic::SetColor(Color value) {
    // Has to run before `Change`, since `GetOpaqueColor` reads the old colour. A change of alpha
    // alone keeps the quads.
    if (value.WithAlpha(1) != GetOpaqueColor()) MarkMeshDirty();
    Change(color, value);
}

void Graphic::SetTint(Color value) {
    Change(tint, value);
}

void Graphic::SetEffect(PictureEffect value) {
    Change(effect, value);
}

void Graphic::SetFlash(float value) {
    Change(flash, value);
}

void Graphic::SetMaterial(std::shared_ptr<Material> value) {
    Change(material, std::move(value));
}

bool Graphic::IsHitAt(Vec2 localPoint) const {
    return GetLocalRect().Grow(hitPadding).Contains(localPoint);
}

Rect Graphic::GetLocalRect() const {
    const RectTransform* rect = GetObject().FindRect();
    return rect ? rect->GetLocalRect() : Rect{};
}

const CanvasMesh& Graphic::GetMesh() {
    const PixelState pixels = PixelState::GetCurrent();
    // The new state is noted before the build, so a `MarkMeshDirty` during `BuildMesh` is not
    // overwritten and leads to another build at the next call.
    if (std::exchange(builtFor, pixels) != pixels) {
        builtMesh.Clear();
        BuildMesh(builtMesh);
    }
    return builtMesh;
}

void Graphic::MarkMeshDirty() {
    builtFor = {};
    GetObject().MarkChanged();
}

void Graphic::OnEnable() {
    MarkMeshDirty();
}

void Graphic::OnDisable() {
    GetObject().MarkChanged();
}

void Graphic::OnRectChanged() {
    MarkMeshDirty();
}
