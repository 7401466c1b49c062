/*
 * Brings the menus back after a battle by pushing the kept history entries one at a time, oldest
 * first, each after the last has settled. It also watches a menu for callers who want to know when
 * it is no longer on top.
 */
#include "ui/framework/screens/UIManager.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/screens/ScreenNeighbours.h"

namespace {

constexpr double secondsToWaitForScreen = 5;

bool IsFrontEndCalm() {
    return !InputLock::IsLocked() && !Neighbour<IBottomBar>().IsAnimationActiveForCurrentFocusedMenu();
}

/// Waits until that screen has settled on top, but not for ever.
Routine WaitForScreen(Ref<UIManager> manager, std::string shortName) {
    const double giveUpTime = World::GetClock().GetRealTime() + secondsToWaitForScreen;
    // An empty stack is tested by itself: a missing top and a missing screen would otherwise
    // compare equal and end the wait.
    while (manager->IsScreenBusy() || !manager->TopScreen() || manager->TopScreen() != manager->GetScreen(shortName)) {
        if (World::GetClock().GetRealTime() >= giveUpTime) {
            // Giving up ends only this wait; Recover goes on with its next entry, which gets five
            // seconds of its own.
            Log::Warning("The screen {} did not come", shortName);
            co_return;
        }
        co_await NextFrame();
    }
}

}  // namespace

void UIManager::RecoverPreviousScreens(std::string lastShortName) {
    recovery.Stop();
    recovery = StartRoutine(Recover(std::move(lastShortName)));
}

void UIManager::StopRecoverPreviousScreens() {
    recovery.Stop();
}

Routine UIManager::Recover(std::string lastShortName) {
    // This empties the store, so a recovery that is stopped midway cannot be taken up again.
    const ScreenHistory::Entries entries = history.TakeSaved(lastShortName);
    if (entries.empty()) co_return;
    const Hold darkPanel = Neighbour<IWaitIndicator>().ShowDarkPanelWithoutInputLock();

    co_await Until(IsFrontEndCalm);
    co_await WaitForScreen(this, std::string(mainMenuRootName));
    co_await Until(IsFrontEndCalm);
    for (const ScreenHistory::Entry& entry : entries) {
        QueuePush(entry.screenShortName, entry.info);
        co_await NextFrame();
        co_await WaitForScreen(this, entry.screenShortName);
    }
}

void UIManager::SetCallbackWhenMenuClosed(std::string shortName, Callback<> callback) {
    // If the menu is not on top at this moment, the callback does not run at all.
    if (IsOnTop(shortName)) StartRoutine(WatchMenu(std::move(shortName), std::move(callback)));
}

Routine UIManager::WatchMenu(std::string shortName, Callback<> callback) {
    while (IsOnTop(shortName)) co_await NextFrame();
    callback();
}
