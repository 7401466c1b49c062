/*
 * Boils pointer events and the right to interact down to one state and shows it. The state is not
 * stored: `GetState` derives it from two pointer flags and `IsInteractable`, so whatever changes
 * one of these calls `Refresh` afterwards. Derived widgets pass a try through `Accept` and run
 * their action with `CallAction`.
 */
#include "engine/widgets/Selectable.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"

template <class T>
void ByState<T>::Describe(Fields& f) {
    FIELDS(f, normal, highlighted, pressed, disabled);
}

template <class T>
const T& ByState<T>::operator[](SelectionState state) const {
    switch (state) {
    case SelectionState::Highlighted: return highlighted;
    case SelectionState::Pressed: return pressed;
    case SelectionState::Disabled: return disabled;
    default: return normal;
    }
}

void Selectable::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, interactable, on, onRefused, targetGraphic, colors, sprites);
}

bool Selectable::IsInteractable() const {
    return interactable && CanvasGroup::AllowsInteraction(GetObject());
}

void Selectable::SetInteractable(bool value) {
    if (std::exchange(interactable, value) != value) Refresh();
}

SelectionState Selectable::GetState() const {
    if (!IsInteractable()) return SelectionState::Disabled;
    // Sliding off ends the pressed look but keeps `isPointerDown`, so sliding back restores it.
    if (isPointerDown && (isPointerInside || holdsOnToFinger)) return SelectionState::Pressed;
    return isPointerInside ? SelectionState::Highlighted : SelectionState::Normal;
}

void Selectable::OnDisable() {
    isPointerInside = isPointerDown = false;
    Refresh();
}

// It may now lie in another canvas group.
void Selectable::OnParentChanged() {
    if (IsActiveAndEnabled()) Refresh();
}

void Selectable::OnPointerDown(PointerEvent&) {
    // Sets both flags, since a finger's entering alone does not count as inside.
    isPointerInside = isPointerDown = true;
    Refresh();
}

void Selectable::OnPointerUp(PointerEvent&) {
    isPointerDown = false;
    Refresh();
}

void Selectable::OnPointerEnter(PointerEvent& event) {
    // A finger that slides over it on its way elsewhere means nothing.
    isPointerInside = isPointerDown || event.pointerId == PointerEvent::mouseId;
    Refresh();
}

void Selectable::OnPointerExit(PointerEvent&) {
    isPointerInside = false;
    Refresh();
}

bool Selectable::Accept() {
    if (IsInteractable()) {
        accepted.Raise();
        return true;
    }
    refused.Raise();
    // Listeners of `refused` may have destroyed the widget, so its object is used only after this
    // check.
    if (IsAlive()) onRefused.Invoke(GetObject());
    return false;
}

void Selectable::CallAction(const Argument& value) {
    if (IsAlive()) on.Invoke(GetObject(), value);
}

// Listeners hear of every refresh, even if the state is the same, and must compare for themselves.
// The graphic is already up to date by then.
void Selectable::Refresh() {
    if (targetGraphic) {
        const SelectionState state = GetState();
        targetGraphic->SetTint(colors[state]);
        if (const Ref<Image> image = targetGraphic.As<Image>()) image->SetOverrideSprite(sprites[state]);
    }
    lookChanged.Raise();
}
