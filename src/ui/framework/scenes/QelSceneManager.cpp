/*
 * Loads scenes in a routine, one at a time: a newer request stops the routine of the one before.
 * On the way it unloads queued bundles, closes the frame rate recording and, for an asynchronous
 * load, waits for the caller's permission.
 */
#include "ui/framework/scenes/QelSceneManager.h"

#include "core/scene/FPSRecorder.h"
#include "engine/app/Application.h"
#include "engine/base/Hold.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Scenes.h"
#include "resources/bundles/IBundleSource.h"
#include "resources/loading/QelResourceManager.h"

COMPONENT(QelSceneManager);

void QelSceneManager::LoadLevel(std::string name, Completion done) {
    if (name.empty()) return;
    loading.Stop();
    loading = StartRoutine(Load(std::move(name), nullptr, std::move(done)));
}

std::shared_ptr<SceneOperation> QelSceneManager::LoadLevelAsync(std::string name, Completion done) {
    if (name.empty()) return nullptr;
    const auto operation = std::make_shared<SceneOperation>();
    loading.Stop();
    loading = StartRoutine(Load(std::move(name), operation, std::move(done)));
    return operation;
}

Routine QelSceneManager::Load(std::string name, std::shared_ptr<SceneOperation> operation, Completion done) {
    // This is tied to the routine's scope, not to its last line, so that leaving early marks the
    // operation as done too.
    const Hold ending([operation] {
        if (operation) operation->isDone = true;
    });
    if (QelResourceManager::Instance()->IsUsingAssetBundles()) Neighbour<IBundleSource>().UnloadQueuedAssetBundles();
    if (const auto recorder = FPSRecorder::Instance()) recorder->RecordAndReset();
    currentLevelName = name;

    if (operation) {
        // The caller gets the operation only when LoadLevelAsync returns, and this frame gives him
        // time to set allowSceneActivation.
        co_await NextFrame();
        co_await Until([&operation] { return operation->allowSceneActivation; });
    }
    Outcome outcome = Outcome::Dropped;
    co_await Answer([&name](Completion loaded) { Scenes::Load(name, loaded); }, &outcome);

    // The listeners may ask for the next scene, which must not stop this routine.
    loading = {};
    // Until here the name was that of the requested scene; now it is that of the scene actually
    // present.
    currentLevelName = Scenes::GetCurrentName();
    if (outcome == Outcome::Done) levelLoadedCallback.Raise();
    // Without its next scene, the game has nothing to show and no way on.
    if (outcome == Outcome::Failed) Application::FailForDamagedFiles();
    done.Finish(outcome);
}
