/*
 * Holds two separate locks: a count of living `Hold` objects for input as a whole, and a marker on
 * single objects that makes them refuse hits.
 */
#include "ui/framework/input/InputLock.h"

#include "engine/input/BoxCollider.h"
#include "engine/input/HitTest.h"
#include "engine/scene/LiveComponents.h"
#include "engine/widgets/HitArea.h"
#include "engine/widgets/Selectable.h"

namespace {

/// Carries the lock of one object.
class IgnoreButtonInput : public Component, public IHitFilter {
public:
    bool isLocked = false;

    bool AcceptsHits() const override { return !isLocked; }
};

template <class T>
void LockAll(const std::vector<Ref<SceneObject>>& exceptions) {
    for (const Ref<T> component : FindAll<T>()) {
        SceneObject& object = component->GetObject();
        const bool isExcepted = std::ranges::count(exceptions, Ref(object)) > 0;
        // Exceptions are unlocked explicitly, so a later call with other exceptions replaces the
        // earlier one. The marker stays on the object and only its flag changes.
        object.GetOrAddComponent<IgnoreButtonInput>()->isLocked = !isExcepted;
    }
}

}  // namespace

InputLock::Hold::Hold() : epoch(currentEpoch) {
    ++lockCount;
}

InputLock::Hold::~Hold() {
    // After two holds and a `ForceUnlock` the count is 0, and a new hold makes it 1. The old two
    // belong to an earlier epoch and leave it at 1 when they end.
    if (epoch == currentEpoch) --lockCount;
}

int InputLock::ForceUnlock() {
    ++currentEpoch;
    // Returns how many holds were cut off.
    return std::exchange(lockCount, 0);
}

void InputLock::LockButtonInput(const std::vector<Ref<SceneObject>>& exceptions) {
    LockAll<Selectable>(exceptions);
    LockAll<HitArea>(exceptions);
    LockAll<BoxCollider>(exceptions);
}

void InputLock::UnlockButtonInput(const std::vector<Ref<SceneObject>>& objects) {
    for (const Ref<SceneObject> object : objects) {
        const auto marker = object ? object->GetComponent<IgnoreButtonInput>() : nullptr;
        if (marker) marker->isLocked = false;
    }
}

void InputLock::StopButtonLock() {
    for (const auto marker : FindAll<IgnoreButtonInput>()) marker->isLocked = false;
}
