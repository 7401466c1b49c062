/*
 * Copies an effect template into the scene, through the effect canvas if there is one and
 * otherwise directly below the spawn point. The copy is then fitted to the spawn point's depth and
 * its parent's layer.
 */
#include "ui/framework/widgets/UISpawnVFXOnClick.h"

#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/loading/QelTemplateManager.h"
#include "ui/framework/tweens/UITweenController.h"

void UISpawnVFXOnClick::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, vfxTemplate, spawnPoint, useUICanvas, playsWith);
    ACTIONS(f, OnClick);
}
COMPONENT(UISpawnVFXOnClick);

void UISpawnVFXOnClick::OnCreate() {
    if (playsWith) playsWith->played.Connect(this, &UISpawnVFXOnClick::Trigger);
}

void UISpawnVFXOnClick::Trigger() {
    const Ref<SceneObject> prototype = QelTemplateManager::FixTemplate(vfxTemplate.FindPrototype());
    const bool hasCanvas = HasNeighbour<IEffectCanvas>();
    if (!prototype || (!hasCanvas && !spawnPoint)) return;

    const Ref<SceneObject> effect =
        hasCanvas ? Neighbour<IEffectCanvas>().SpawnVFX(*prototype, spawnPoint) : Instantiate(*prototype, spawnPoint);
    if (!effect || !spawnPoint) return;
    // Keeping the world pose prevents a jump when the parent changes.
    if (useUICanvas) effect->SetParent(spawnPoint, Keep::WorldPose);
    Transform& transform = effect->GetTransform();
    // Only the depth comes from the spawn point; x and y stay where the effect was placed.
    transform.SetPosition({Vec2(transform.GetPosition()), spawnPoint->GetTransform().GetPosition().z});
    effect->SetLayerOfSubtree(effect->GetParent()->GetLayer());
}
