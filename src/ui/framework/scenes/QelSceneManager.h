#pragma once

#include <memory>

#include "core/QelSingleton.h"
#include "engine/base/Event.h"

/// A scene that is on its way.
struct SceneOperation {
    /// While the caller keeps this off, the present scene stays.
    bool allowSceneActivation = true;
    /// The load has ended, however it did.
    bool isDone = false;
};

/// Loads scenes by name, and does what has to be done before each one. Features go through `SceneFlowManager`.
/// What has to outlive a load, like the loading screen, calls `World::KeepAcrossScenes`.
class QelSceneManager : public QelSingleton<QelSceneManager> {
public:
    /// The scene that is being loaded or shown.
    std::string currentLevelName;
    /// Raised when a load has completed.
    Event<> levelLoadedCallback;

    /// The scene stands at the beginning of the next frame. An empty name is ignored, and a later load replaces one
    /// that is still on its way.
    void LoadLevel(std::string name, Completion done = {});
    /// Takes a frame longer, so that the caller can hold the scene back. An empty name gives no operation.
    std::shared_ptr<SceneOperation> LoadLevelAsync(std::string name, Completion done = {});
    bool IsBusy() const { return loading.IsActive(); }

private:
    Routine Load(std::string name, std::shared_ptr<SceneOperation> operation, Completion done);

    RoutineHandle loading;
};
