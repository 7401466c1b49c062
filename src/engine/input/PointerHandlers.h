#pragma once

#include "engine/base/Guard.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

/// The nearest object, from `start` upwards, with an enabled `Handler`.
template <class Handler>
Ref<SceneObject> FindHandler(Ref<SceneObject> start) {
    for (Ref<SceneObject> object = start; object; object = object->GetParent()) {
        for (const auto& component : object->GetAllComponents()) {
            if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.get())) return object;
        }
    }
    return nullptr;
}

/// Gives an event to the enabled handlers of one object, which may be gone. Code can send events of its own making:
/// `SendEvent(button, &IClickHandler::OnPointerClick, event)`.
template <class Handler, class... Parameters, class... Args>
void SendEvent(Ref<SceneObject> object, void (Handler::*method)(Parameters...), Args&... args) {
    if (!object) return;
    for (const Ref<Component> component : object->GetComponents<Component>()) {
        auto* handler = dynamic_cast<Handler*>(component.Get());
        if (!handler || !component->IsActiveAndEnabled()) continue;
        Guarded(component.Get(), "An input handler", [&] { (handler->*method)(args...); });
    }
}
