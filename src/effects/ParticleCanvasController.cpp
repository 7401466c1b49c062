/*
 * Places copies of effects on a canvas and converts points between cameras. The overloads that
 * take a spawn point work out a world position and hand it to the one that makes the copy. That
 * one puts the copy under this object and sets its position, scale, layer and activity before
 * returning it.
 */
#include "effects/ParticleCanvasController.h"

#include "engine/canvas/Canvas.h"
#include "engine/graphics/Display.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(ParticleCanvasController);

void ParticleCanvasController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, VFXSpawnPoint, VFXSpawnPointAbility, ForceDisableVFX);
}

Ref<SceneObject> ParticleCanvasController::SpawnVFX(SceneObject& effect, Ref<SceneObject> spawnPoint,
                                                    bool applyBoardScale) {
    const Transform& origin = (spawnPoint ? spawnPoint : VFXSpawnPoint)->GetTransform();
    // With an unscaled, unrotated origin at (100, 50), an effect at (0, 20) lands at (100, 70);
    // its own depth is dropped.
    const Vec2 place(origin.TransformPoint(effect.GetTransform().GetLocalPosition()));
    return SpawnVFX(effect, Vec3(place, VFXSpawnPoint->GetTransform().GetPosition().z), applyBoardScale);
}

Ref<SceneObject> ParticleCanvasController::SpawnVFX(SceneObject& effect, Ref<SceneObject> spawnPoint) {
    return SpawnVFX(effect, spawnPoint, false);
}

Ref<SceneObject> ParticleCanvasController::SpawnVFX(SceneObject& effect, Vec3 position, bool applyBoardScale) {
    const Ref<SceneObject> copy = Instantiate(effect, GetObject());
    if (!copy) return {};
    Transform& transform = copy->GetTransform();
    transform.SetPosition(position);
    if (applyBoardScale) transform.SetLocalScale(transform.GetLocalScale() * boardScale);
    copy->SetLayerOfSubtree(GetObject().GetLayer());
    copy->SetActive(!ForceDisableVFX);
    return copy;
}

Vec3 ParticleCanvasController::GetProjectedUIPos(Vec3 position, Ref<Camera> from, Ref<Camera> to) const {
    if (from == to) return position;
    const Ref<Canvas> canvas = GetComponent<Canvas>();
    // An empty `from` implies that `to` is set, since equal cameras have returned above.
    const Vec3 onScreen =
        from ? from->WorldToScreenPoint(position) : Vec3(canvas->WorldToScreen(position), to->nearClip);
    return to ? to->ScreenToWorldPoint(onScreen) : canvas->ScreenToWorld(Vec2(onScreen));
}

float ParticleCanvasController::GetScaleRatioFromAspect() {
    constexpr float baseHeight = 1138;
    // A height of 2276 units gives 0.5.
    return std::min(baseHeight / Display::GetUnitSize().y, 1.0f);
}
