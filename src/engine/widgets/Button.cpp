/*
 * Passes an accepted tap to the listeners first, then to the action.
 */
#include "engine/widgets/Button.h"

COMPONENT(Button);

void Button::OnPointerClick(PointerEvent&) {
    if (Accept()) Click();
}

void Button::Click() {
    onClick.Raise();
    CallAction();
}
