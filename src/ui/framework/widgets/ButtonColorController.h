#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

class Graphic;
class Selectable;

/// Blends images and labels from one colour to another when a button is disabled, and back.
class ButtonColorController : public Component {
public:
    void Describe(Fields& f) override;

    void OnCreate() override;
    void OnEnable() override;

private:
    bool IsButtonOn() const;
    void FollowButton();
    Routine Blend();
    void Paint(Color color);

    Ref<Selectable> button;
    std::vector<Ref<Graphic>> graphics;
    Color normalColor;
    Color disabledColor;
    float colorTintTime = 0.2f;

    bool buttonStatus = false;
    Color shownColor;
    RoutineHandle blending;
};
