#pragma once

#include "engine/base/Math.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

class ScrollView;
class UITweenController;

/// Scrolls the `ScrollView` beside it so that an item lies in its middle, as far as the content's ends allow.
/// Whenever it is switched on, the view starts at the upper left.
class ScrollRectEnsureVisible : public Component {
public:
    float animTime = 0.15f;
    /// Jumps in place of gliding.
    bool snap = false;
    /// Items go to its middle. The viewport when empty.
    Ref<RectTransform> maskTransform;

    void Describe(Fields& f) override;
    void OnEnable() override;

    /// Scrolls there after this frame's layout.
    void CenterOnItem(Ref<RectTransform> target);
    /// Follows the item while `tween` moves it, then settles. Does nothing without a tween.
    void CenterOnItem(Ref<RectTransform> target, Ref<UITweenController> tween);

private:
    Routine Follow(Ref<RectTransform> target, Ref<UITweenController> tween);
    Vec2 GetOffsetFor(const RectTransform& target) const;

    Ref<ScrollView> view;
    RoutineHandle centring;
};
