#include "ui/framework/widgets/ButtonColorController.h"

#include <numbers>

#include "engine/canvas/Graphic.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Selectable.h"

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
    if (!IsActiveAndEnabled() || buttonStatus == IsButtonOn()) return;
    buttonStatus = !buttonStatus;
    blending.Stop();
    blending = StartRoutine(Blend());
}

Routine ButtonColorController::Blend() {
    const Color from = shownColor;
    const Color to = buttonStatus ? normalColor : disabledColor;
    for (float time = 0; time < colorTintTime; time += World::GetClock().GetRealFrameTime()) {
        Paint(Mix(from, to, std::sin(time / colorTintTime * std::numbers::pi_v<float> / 2)));
        co_await NextFrame();
    }
    Paint(to);
}

void ButtonColorController::Paint(Color color) {
    shownColor = color;
    for (const Ref<Graphic> graphic : graphics) {
        if (graphic) graphic->SetColor(color);
    }
}
