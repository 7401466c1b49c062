/*
 * Shows an animated panel in the start-up and asset loader scenes, then hides and destroys it on
 * arrival in the front end, a battle, a fight or the level editor. The panel is kept across
 * scenes, so OnSceneLoaded decides by the current scene's name which of the two happens.
 */
#include "frontend/loading/LoadingAnimPanelController.h"

#include "core/platform/Platform.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(LoadingAnimPanelController);

namespace {

using Scene = SceneFlowManager::Scene;

bool IsActiveScene(Scene scene) {
    return Scenes::GetCurrentName() == SceneFlowManager::GetNameFromScene(scene);
}

std::string GetVersionText() {
    return "V: " + Platform::GetClientReleaseVersion();
}

}  // namespace

void LoadingAnimPanelController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ShowTweens, hideTween, IDAndVersionText);
}

void LoadingAnimPanelController::OnCreate() {
    // A second copy destroys itself before it registers, so the first stays the instance.
    if (HasInstance() && Instance() != this) return Destroy(GetObject());
    Singleton::OnCreate();
    World::KeepAcrossScenes(GetObject());
    IDAndVersionText->SetText(GetVersionText());
}

void LoadingAnimPanelController::OnSceneLoaded() {
    if (IsActiveScene(Scene::AssetLoader) || IsActiveScene(Scene::StartUp)) ShowAnimPanel();
    for (const Scene arrival : {Scene::FrontEnd, Scene::Battle, Scene::Fight, Scene::LevelEditor}) {
        if (IsActiveScene(arrival)) DestroyAnimPanel();
    }
}

void LoadingAnimPanelController::ShowAnimPanel() {
    // The flag stays set, so passing from one loader scene to the other does not replay the
    // tweens.
    if (!std::exchange(isShowing, true)) StartRoutine(PlayShowTweens());
}

Routine LoadingAnimPanelController::PlayShowTweens() {
    for (const Ref<UITweenController> tween : ShowTweens) co_await tween->PlayAndWait();
}

void LoadingAnimPanelController::DestroyAnimPanel() {
    if (isShowing && !leaving.IsActive()) leaving = StartRoutine(Leave());
}

Routine LoadingAnimPanelController::Leave() {
    // The panel still lies over the new scene while it hides, so it stops taking taps first.
    GetComponent<Canvas>()->SetHitTesting(false);
    co_await hideTween->PlayAndWait();
    Destroy(GetObject());
}

void LoadingAnimPanelController::UpdateTextWithID(std::string_view playerId) {
    IDAndVersionText->SetText(fmt::format("ID: {}\n{}", playerId, GetVersionText()));
}
