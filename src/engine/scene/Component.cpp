/*
 * Ties a component to its object: switching it on or off goes through `Lifecycle`, and
 * `StartRoutine` puts routines into the component's own group.
 */
#include "engine/scene/Component.h"

#include "engine/base/Log.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

void Component::Describe(Fields& f) {
    FIELDS(f, enabled);
}

std::string Component::GetLogName() const {
    return object ? fmt::format("{} of {}", componentClass->name, object->GetPath()) : Object::GetLogName();
}

void Component::SetEnabled(bool shouldBeEnabled) {
    if (enabled == shouldBeEnabled) return;
    enabled = shouldBeEnabled;
    object->MarkChanged();
    // Reads `enabled`, so the flag must be set first. On a component whose `OnCreate` has not
    // begun, it calls no hook.
    Lifecycle::Get().RefreshRunning(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    // `enabled` is not asked: a disabled component on an active object can still start routines.
    if (object->IsActiveInHierarchy() && !isBeingDestroyed) {
        return routines.Start(World::GetScheduler(), std::move(routine));
    }
    Log::Warning("A routine was not started, because {} is not active", GetLogName());
    return {};
}

RoutineHandle Component::CallLater(double seconds, std::function<void()> action) {
    return World::StartRoutine(CallAfter(seconds, std::move(action)));
}

Routine Component::CallAfter(double seconds, std::function<void()> action) {
    co_await Seconds(seconds);
    action();
}
