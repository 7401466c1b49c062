/*
 * Shrinks a set of transforms by one shared state between 0, at rest, and 1, fully pressed. A
 * press or release starts a routine that moves the state a step per frame, and
 * SetCurrentScaleState turns it into scales relative to those stored at rest.
 */
#include "ui/framework/widgets/UIButtonScale.h"

#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioMixer.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Selectable.h"

void UIButtonScale::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, targetScale, duration, sound, additionalScaleObjects, onlyScaleAdditionalObjects);
}
COMPONENT(UIButtonScale);

void UIButtonScale::SetCurrentScaleState(float state) {
    state = std::clamp(state, 0.0f, 1.0f);
    if (state == currentScaleState) return;
    // Rest scales are read only on leaving 0. At any other state the transforms are already
    // shrunk, and reading them again would add one shrink to the next.
    if (currentScaleState == 0) StoreRestScales();
    currentScaleState = state;
    for (const auto& [transform, scale] : restScales) {
        // With a targetScale of 0.9, state 0.5 gives 0.95 of the rest scale.
        if (transform) transform->SetLocalScale(scale * std::lerp(1.0f, targetScale, state));
    }
}

void UIButtonScale::SetAdditionalScaleObjects(std::vector<Ref<Transform>> objects) {
    const float state = currentScaleState;
    // Going to 0 gives the old objects their rest scales back before the list is replaced; the
    // second call then stores and shrinks the new ones.
    SetCurrentScaleState(0);
    additionalScaleObjects = std::move(objects);
    SetCurrentScaleState(state);
}

void UIButtonScale::OnCreate() {
    const Ref<Selectable> button = GetComponent<Selectable>();
    if (button && sound) button->accepted.Connect(this, [this] { AudioMixer::Get().Play({.clip = sound}); });
}

void UIButtonScale::OnDisable() {
    pointerId.reset();
    moving.Stop();
    SetCurrentScaleState(0);
}

void UIButtonScale::OnPointerDown(PointerEvent& event) {
    const Ref<Selectable> button = GetComponent<Selectable>();
    // The first pointer holds the press until it is lifted, so a second finger neither restarts
    // nor ends it.
    if (pointerId || (button && !button->IsInteractableSelf())) return;
    pointerId = event.pointerId;
    MoveTo(1);
}

void UIButtonScale::OnPointerUp(PointerEvent& event) {
    if (pointerId != event.pointerId) return;
    pointerId.reset();
    MoveTo(0);
}

void UIButtonScale::StoreRestScales() {
    restScales.clear();
    if (!onlyScaleAdditionalObjects) restScales.push_back({GetTransform(), GetTransform().GetLocalScale()});
    for (const Ref<Transform> other : additionalScaleObjects) {
        if (other) restScales.push_back({other, other->GetLocalScale()});
    }
}

void UIButtonScale::MoveTo(float goal) {
    moving.Stop();
    moving = StartRoutine(Move(goal));
}

Routine UIButtonScale::Move(float goal) {
    while (currentScaleState != goal) {
        const float step = duration > 0 ? World::GetClock().GetRealFrameTime() / duration : 1;
        // A step may pass the goal, but the clamp stops it at exactly 0 or 1, which ends the loop.
        // A frame of 0.02 s at a duration of 0.1 s moves the state by 0.2.
        SetCurrentScaleState(currentScaleState + std::copysign(step, goal - currentScaleState));
        co_await NextFrame();
    }
}
