/*
 * Hands the engine's input module a single predicate while the component is enabled: pointers are
 * blocked by the counted lock or a running screen transition.
 */
#include "ui/framework/input/QelTouchInputModule.h"

#include "engine/input/InputModule.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(QelTouchInputModule);

bool QelTouchInputModule::IsInputBlocked() {
    // A bypass comes first, so it passes a running transition as well as the lock.
    if (InputLock::IsBypassed()) return false;
    const Ref<UIManager> screens = UIManager::FindInstance();
    return InputLock::IsLocked() || (screens && !screens->IsScreenTransitionIdle());
}

void QelTouchInputModule::OnEnable() {
    GetInputModule().isBlocked = IsInputBlocked;
}

void QelTouchInputModule::OnDisable() {
    GetInputModule().isBlocked = nullptr;
}
