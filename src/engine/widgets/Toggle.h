#pragma once

#include "engine/widgets/Selectable.h"

class Toggle;

/// Lets only one of its toggles be on. They are its object's children, or name it in their field `group`.
class ToggleGroup : public Component {
public:
    void Describe(Fields& f) override;

    /// Whether a tap on the chosen toggle switches it off.
    bool allowSwitchOff = false;

private:
    friend class Toggle;

    Ref<Toggle> chosen;
};

/// A choice that a tap switches on and off. Its action and its event get the new value.
class Toggle : public Selectable, public IClickHandler {
public:
    void Describe(Fields& f) override;

    bool IsOn() const { return isOn; }
    void SetOn(bool value) { Switch(value, true); }
    void SetOnWithoutNotify(bool value) { Switch(value, false); }
    bool IsChosen() const override { return isOn; }
    void SetGroup(Ref<ToggleGroup> value);

    /// In a group, the toggle that goes off tells first.
    Event<bool> onValueChanged;

    void OnCreate() override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    void Refresh() override;

private:
    void Switch(bool value, bool notifies);

    bool isOn = false;
    Ref<ToggleGroup> group;
    /// Shown while it is on.
    Ref<SceneObject> mark;
};
