/*
 * Plays one tween at the press and the other at the release, while isShown drops a repeated press
 * and a release without one.
 */
#include "ui/framework/overlays/ToolTipPop.h"

#include "engine/templates/Fields.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(ToolTipPop);

void ToolTipPop::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, toolTipObject, showTween, hideTween);
}

void ToolTipPop::OnPointerDown(PointerEvent&) {
    if (std::exchange(isShown, true)) return;
    // Ended before the object is switched on, because the callback of a running hide switches it
    // off.
    hideTween->End();
    toolTipObject->SetActive(true);
    showTween->disableInput = false;  // a lock would cancel this very press
    showTween->Play();
}

void ToolTipPop::OnPointerUp(PointerEvent&) {
    if (!std::exchange(isShown, false)) return;
    showTween->End();
    hideTween->PlayWithCallback({this, [this] { toolTipObject->SetActive(false); }});
}
