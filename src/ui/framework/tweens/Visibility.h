#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class UITweenController;

/// Switches an object on and off with a short fade.
class FadeVisibility : public Component {
public:
    Ref<SceneObject> target;
    float fadeDuration = 0.1f;

    /// Gives `fader` if it exists; else adds one for `target` to `controller`.
    static Ref<FadeVisibility> InitFader(SceneObject& controller, SceneObject& target, Ref<FadeVisibility> fader,
                                         std::optional<float> fadeDuration = {});

    void Describe(Fields& f) override;

    /// During a fade, how it will end.
    bool IsVisible() const { return fade.IsActive() ? fadesIn : target->IsActiveSelf(); }
    void SetVisible(bool isOn);
    /// At once.
    void SetTargetActive(bool isOn);

private:
    CanvasGroup& GetGroup() const;
    Routine Fade();

    RoutineHandle fade;
    bool fadesIn = false;
};

/// Switches an object on and off with a set of tweens for each way. Without a target it does nothing.
class TweenVisibility : public Component {
public:
    Ref<SceneObject> target;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;

    void Describe(Fields& f) override;

    /// False from the start of the hide tween.
    bool IsVisible() const;
    void SetVisible(bool isOn);
    /// At once.
    void SetTargetActive(bool isOn);
};

/// Fades a canvas group in while the toggle beside it is on, and out while it is off.
class ToggleCanvasGroups : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;

private:
    void OnToggled(bool isOn);

    Ref<CanvasGroup> canvasGroup;
    float duration = 0.3f;
    RoutineHandle fade;
};
