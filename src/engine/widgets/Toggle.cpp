/*
 * Keeps a group's `chosen` in step with the `isOn` of its toggles; `Switch` makes the change, and
 * `SetGroup` settles who is chosen on joining.
 */
#include "engine/widgets/Toggle.h"

#include "engine/templates/Fields.h"

void ToggleGroup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, allowSwitchOff);
}
COMPONENT(ToggleGroup);

void Toggle::Describe(Fields& f) {
    Selectable::Describe(f);
    FIELDS(f, isOn, group, mark);
}
COMPONENT(Toggle);

void Toggle::SetGroup(Ref<ToggleGroup> value) {
    if (group && group->chosen == this) group->chosen = nullptr;
    group = value;
    if (!group || !isOn) return;
    // The toggle already chosen wins over a newcomer that is on.
    if (group->chosen) return SetOnWithoutNotify(false);
    group->chosen = this;
}

void Toggle::OnCreate() {
    const Ref<SceneObject> parent = GetObject().GetParent();
    SetGroup(group || !parent ? group : parent->GetComponent<ToggleGroup>());
}

void Toggle::OnPointerClick(PointerEvent&) {
    const bool mustStayOn = isOn && group && !group->allowSwitchOff;
    if (Accept() && !mustStayOn) SetOn(!isOn);
}

void Toggle::Refresh() {
    if (mark) mark->SetActive(isOn);
    Selectable::Refresh();
}

void Toggle::Switch(bool value, bool notifies) {
    if (std::exchange(isOn, value) == value) return;
    Refresh();
    if (group && isOn) {
        // `chosen` is replaced before the former toggle goes off, so its own `Switch` no longer
        // finds itself there and does not clear the new choice.
        if (const Ref<Toggle> former = std::exchange(group->chosen, this)) former->Switch(false, notifies);
    } else if (group && group->chosen == this) {
        group->chosen = nullptr;
    }
    if (!notifies) return;
    onValueChanged.Raise(value);
    CallAction(value);
}
