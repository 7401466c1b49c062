/*
 * Keeps a list of graphics in the colour that fits a button's interactable state. Enabling paints
 * that colour at once, while a later change of the button blends to it from the colour now shown.
 * `Paint` records each colour it writes, so a blend cut short by the next one goes on without a
 * jump.
 */
#include "ui/framework/widgets/ButtonColorController.h"

#include <numbers>

#include "engine/canvas/Graphic.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Selectable.h"
#include "ui/framework/tweens/Ramp.h"

void ButtonColorController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, button, graphics, normalColor, disabledColor, colorTintTime);
}
COMPONENT(ButtonColorController);

void ButtonColorController::OnCreate() {
    if (button) button->lookChanged.Connect(this, &ButtonColorController::FollowButton);
}

void ButtonColorController::OnEnable() {
    blending.Stop();
    buttonStatus = IsButtonOn();
    Paint(buttonStatus ? normalColor : disabledColor);
}

bool ButtonColorController::IsButtonOn() const {
    return button && button->IsInteractable();
}

void ButtonColorController::FollowButton() {
    // While this is inactive a change is skipped, since `OnEnable` reads the state afresh.
    if (!IsActiveAndEnabled() || buttonStatus == IsButtonOn()) return;
    buttonStatus = !buttonStatus;
    blending.Stop();
    blending = StartRoutine(Blend());
}

Routine ButtonColorController::Blend() {
    const Color from = shownColor;
    const Color to = buttonStatus ? normalColor : disabledColor;
    // The sine makes the blend start fast and settle gently: at an angle of pi/4 it is already 71%
    // of the way.
    const auto paint = [this, from, to](float angle) { Paint(Mix(from, to, std::sin(angle))); };
    return Ramp(0, std::numbers::pi_v<float> / 2, colorTintTime, {this, paint});
}

void ButtonColorController::Paint(Color color) {
    shownColor = color;
    for (const Ref<Graphic> graphic : graphics) {
        if (graphic) graphic->SetColor(color);
    }
}
