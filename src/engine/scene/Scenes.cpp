/*
 * Holds at most one scene request and carries it out in LoadRequested. The template is fetched
 * before the old scene is touched, so a failure leaves that scene standing.
 */
#include "engine/scene/Scenes.h"

#include <optional>

#include "engine/base/Guard.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"

namespace {

struct SceneState {
    struct Request {
        std::string name;
        Completion done;
    };
    std::string currentName;
    std::optional<Request> request;
};

void DestroyScene() {
    const Ref kept = World::GetPersistentParent();
    for (const Ref<SceneObject> root : World::GetRoot().CopyChildren()) {
        if (root != kept) Destroy(root);
    }
    // Clears the old objects now and not at the end of the frame, before the new ones are built.
    Lifecycle::Get().RemoveDestroyed();
}

}  // namespace

void Scenes::Load(std::string name, Completion done) {
    WorldService<SceneState>().request = {std::move(name), std::move(done)};
}

const std::string& Scenes::GetCurrentName() {
    return WorldService<SceneState>().currentName;
}

void Scenes::LoadRequested() {
    SceneState& state = WorldService<SceneState>();
    // Taken out before other code runs, so a Load called during this one stays for the next frame.
    const auto request = std::exchange(state.request, std::nullopt);
    if (!request) return;

    Ref<SceneObject> prototype;
    Guarded(nullptr, "Loading a scene", [&] { prototype = Templates::Get("scenes/" + request->name); });
    if (!prototype) return request->done.Fail();

    DestroyScene();
    // Set before building, so new objects already read the new name.
    state.currentName = request->name;
    Instantiate(*prototype);
    Lifecycle::TellAll(&Component::OnSceneLoaded);
    request->done.Done();
}
