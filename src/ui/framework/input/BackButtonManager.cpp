/*
 * Keeps a list of actions for the back key and runs the last one when the key is pressed and
 * nothing forbids it. `BackButtonEnableDisable` adds its own action while enabled and removes it
 * afterwards, through the static `SetTakesBackKey`.
 */
#include "ui/framework/input/BackButtonManager.h"

#include "core/loading/LoadingManager.h"
#include "engine/input/Input.h"
#include "engine/templates/Fields.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/ScreenNeighbours.h"

COMPONENT(BackButtonManager);
COMPONENT(BackButtonEnableDisable);

void BackButtonManager::AddBackCall(Callback<> action) {
    std::erase_if(backCalls, std::logical_not());
    if (std::ranges::count(backCalls, action) == 0) backCalls.push_back(std::move(action));
}

void BackButtonManager::SetTakesBackKey(Callback<> action, bool takes) {
    const Ref<BackButtonManager> manager = Instance();
    if (!manager) return;
    // `AddBackCall` would leave a known action in its old place, so it is taken out first to end
    // up last.
    manager->RemoveBackCall(action);
    if (takes) manager->AddBackCall(std::move(action));
}

// Whatever takes touches although input is locked has the back key, too.
bool BackButtonManager::CanProcess() {
    const Ref<LoadingManager> tables = LoadingManager::Instance();
    const bool isLocked = InputLock::IsLocked() || Neighbour<IWaitIndicator>().IsShown();
    // A bypass lifts only the lock; busy tables refuse the key regardless.
    if ((isLocked && !InputLock::IsBypassed()) || (tables && tables->IsBusy())) return false;
    return std::ranges::none_of(FindAll<IBackKeyGuard>(), &IBackKeyGuard::BlocksBackKey);
}

void BackButtonManager::OnFrame() {
    if (!GetInput().WasKeyPressed(Key::Back) || !CanProcess()) return;
    // Done before the list is looked at, so that an action whose owner is gone neither runs nor
    // hides that nothing is left.
    std::erase_if(backCalls, std::logical_not());
    if (backCalls.empty()) return nothingToGoBackFrom.Raise();
    // The action stays in the list; until it is removed, the next press runs it again.
    backCalls.back()();
}

void BackButtonEnableDisable::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, on);
}

void BackButtonEnableDisable::OnEnable() {
    BackButtonManager::SetTakesBackKey({this, &BackButtonEnableDisable::OnBackButtonCallback}, true);
}

void BackButtonEnableDisable::OnDisable() {
    BackButtonManager::SetTakesBackKey({this, &BackButtonEnableDisable::OnBackButtonCallback}, false);
}

void BackButtonEnableDisable::OnBackButtonCallback() {
    onBackButton.Raise();
    on.Invoke(GetObject());
}
