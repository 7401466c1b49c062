#include "engine/widgets/Button.h"

COMPONENT(Button);

void Button::OnPointerClick(PointerEvent&) {
    if (!Accept()) return;
    onClick.Raise();
    CallAction();
}
