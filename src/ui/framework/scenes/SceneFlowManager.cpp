/*
 * Keeps the target of a scene change in currentScene and what it replaced in previousScene, and
 * leaves the loading to QelSceneManager, which knows scenes by name. LoadScene sets the target
 * before anything loads; OnSceneLoaded corrects it when a scene comes up that was not asked for
 * here.
 */
#include "ui/framework/scenes/SceneFlowManager.h"

#include "engine/base/Log.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Scenes.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(SceneFlowManager);

namespace {

using Scene = SceneFlowManager::Scene;

// The enum's value is the index, so both must keep the same order: Battle is 6 and finds
// "BattleScene".
constexpr std::array<std::string_view, static_cast<size_t>(Scene::SceneCount)> sceneNames{
    "AppReloadScene", "AssetLoaderScene", "StartUpScene", "LoadingScene",    "ConnectScene",
    "FrontEndScene",  "BattleScene",      "FightScene",   "LevelEditorScene"};

Scene FindActiveScene() {
    const auto found = std::ranges::find(sceneNames, Scenes::GetCurrentName());
    return found == sceneNames.end() ? Scene::None : static_cast<Scene>(found - sceneNames.begin());
}

}  // namespace

std::string_view SceneFlowManager::GetNameFromScene(Scene scene) {
    return scene < Scene::SceneCount ? sceneNames[static_cast<size_t>(scene)] : "";
}

Scene SceneFlowManager::GetCurrentScene() {
    const Ref<SceneFlowManager> flow = FindInstance();
    return flow && flow->currentScene != Scene::None ? flow->currentScene : FindActiveScene();
}

// A scene may also be loaded by its name. One that has asked for the next already is no longer the target.
void SceneFlowManager::OnSceneLoaded() {
    const Scene loaded = FindActiveScene();
    // The loading scene is only a stop on the way, so the target stays as it was.
    if (loaded == Scene::Loading || loaded == currentScene) return;
    const Ref<QelSceneManager> scenes = QelSceneManager::FindInstance();
    if (scenes && scenes->IsBusy() && scenes->currentLevelName != Scenes::GetCurrentName()) return;
    previousScene = std::exchange(currentScene, loaded);
}

bool SceneFlowManager::IsCurrentSceneLoaded() const {
    const Scene active = FindActiveScene();
    // While the loading scene stands, the active scene differs from the target, so this is false.
    return active != Scene::None && active == GetCurrentScene() && !QelSceneManager::Instance()->IsBusy();
}

std::shared_ptr<SceneOperation> SceneFlowManager::LoadScene(Scene scene, bool bypass, bool async) {
    if (GetNameFromScene(scene).empty()) Throw("{} is no scene that could be loaded", GetEnumName(scene));
    // Must be read before the target is overwritten. During a change it gives the target that was
    // not reached yet.
    previousScene = GetCurrentScene();
    // Set before the screens close and `leaving` is raised, so listeners that ask for the current
    // scene already get the new one.
    currentScene = scene;
    if (const auto screens = UIManager::FindInstance()) {
        using enum UIManager::NextScene;
        screens->ClearStackImmediate(IsBattle(scene) ? Battle : Other);
    }
    leaving.Raise(scene);

    const std::string name(GetNameFromScene(bypass ? scene : Scene::Loading));
    if (async) return QelSceneManager::Instance()->LoadLevelAsync(name);
    QelSceneManager::Instance()->LoadLevel(name);
    return nullptr;
}

void SceneFlowManager::ReloadGame() {
    Instance()->LoadScene(Scene::AppReloadScene, true, false);
}

void SceneFlowManager::ClearDeepLinkLocation() {
    Homecoming::Set({});
}
