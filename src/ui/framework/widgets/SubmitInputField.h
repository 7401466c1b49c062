#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class Button;
class InputField;

/// Stands beside an `InputField`. It tells of Enter on a text that is not empty, once for each press, and keeps a
/// submit button unusable while the on-screen keyboard is open for the field.
class SubmitInputField : public Component {
public:
    Event<> onKeyboardDone;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

protected:
    Ref<InputField> field;
    Ref<Button> submitButton;
};

/// Slides its object up for as long as the on-screen keyboard would cover the field that has the focus.
class InputFieldSlideScreen : public Component {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;
    bool IsSliding() const { return restingPosition.has_value(); }

private:
    std::vector<Ref<InputField>> inputFields;

    std::optional<Vec2> restingPosition;
};
