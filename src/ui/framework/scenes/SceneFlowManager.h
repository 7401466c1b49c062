#pragma once

#include <memory>

#include "core/QelSingleton.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Event.h"

struct SceneOperation;

/// Knows which of the game's scenes the player is in, and leads from one to the next. docs/start-up.md has the road.
class SceneFlowManager : public QelSingleton<SceneFlowManager> {
public:
    /// A level is played in `Battle`, and a fight between two teams in `Fight`.
    enum class Scene {
        AppReloadScene,
        AssetLoader,
        StartUp,
        Loading,
        Connect,
        FrontEnd,
        Battle,
        Fight,
        LevelEditor,
        SceneCount,
        None
    };

    /// Raised when the present scene is about to go, with the one that the player is on his way to.
    Event<Scene> leaving;

    void OnSceneLoaded() override;

    /// The name of its template in "scenes/"; empty for what is no scene.
    static std::string_view GetNameFromScene(Scene scene);
    /// From the start of a scene change on, this is its target, also while the loading scene shows.
    static Scene GetCurrentScene();
    static bool InFrontEnd() { return GetCurrentScene() == Scene::FrontEnd; }
    static bool IsBattle(Scene scene) { return scene == Scene::Battle || scene == Scene::Fight; }
    static bool InBattleScene() { return IsBattle(GetCurrentScene()); }
    Scene GetPreviousScene() const { return previousScene; }
    /// Whether the current scene stands, and no other is on its way.
    bool IsCurrentSceneLoaded() const;

    /// Closes all screens and goes to `scene`: by way of the loading scene, or with `bypass` directly. Only an `async`
    /// load gives an operation.
    std::shared_ptr<SceneOperation> LoadScene(Scene scene, bool bypass, bool async);
    std::shared_ptr<SceneOperation> LoadBattleScene(bool bypass, bool async) {
        return LoadScene(Scene::Battle, bypass, async);
    }
    void LoadFightScene() { LoadScene(Scene::Fight, false, false); }
    void LoadFrontEndScene() { LoadScene(Scene::FrontEnd, false, false); }
    /// Starts the client again, without its tables, its session and its singletons.
    static void ReloadGame();

    /// Forgets where the player was to go in the front end.
    static void ClearDeepLinkLocation();

private:
    Scene currentScene = Scene::None;
    Scene previousScene = Scene::None;
};
ENUM_NAMES(SceneFlowManager::Scene, AppReloadScene, AssetLoader, StartUp, Loading, Connect, FrontEnd, Battle, Fight,
           LevelEditor, SceneCount, None);
