#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

class UITweenController;

/// Shows a tip of its own for as long as its object is pressed.
class ToolTipPop : public Component, public IPressHandler {
public:
    void Describe(Fields& f) override;
    void OnCreate() override { toolTipObject->SetActive(false); }
    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override;

private:
    Ref<SceneObject> toolTipObject;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;

    bool isShown = false;
};
