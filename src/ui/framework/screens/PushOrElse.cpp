/*
 * Queues a screen, then watches from a world routine until transitions are idle, and falls back if
 * the screen is not open.
 */
#include "ui/framework/screens/PushOrElse.h"

#include <fmt/format.h>

#include "engine/base/Guard.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

Routine AwaitPush(std::string shortName, void (*otherwise)()) {
    const SceneFlowManager::Scene scene = SceneFlowManager::GetCurrentScene();
    // This may become empty during the wait; then neither the loop nor the fallback runs.
    const Ref<UIManager> screens = UIManager::Instance();
    while (screens && !screens->IsScreenTransitionIdle()) co_await NextFrame();
    if (screens && scene == SceneFlowManager::GetCurrentScene() && !screens->IsOpen(shortName)) otherwise();
}

}  // namespace

void PushOrElse(std::string_view shortName, const ScreenInfo& info, void (*otherwise)()) {
    Guarded(nullptr, fmt::format("Queueing {}", shortName), [&] { UIManager::Instance()->QueuePush(shortName, info); });
    // The name is copied, because the routine can outlive the text behind the view.
    World::StartRoutine(AwaitPush(std::string(shortName), otherwise));
}
