#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class Label;
class UITweenController;

/// A few words at a place of the screen that go by themselves, shown through `SimplePopupController`.
class TimedNotice : public Component {
public:
    void Describe(Fields& f) override;
    /// Replaces the notice that is up, and its time.
    void Show(Vec2 screenPoint, std::string_view text, float seconds);

private:
    Routine Stay(float seconds);

    Ref<RectTransform> panel;
    Ref<Label> simpleNotice;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;

    RoutineHandle staying;
};
