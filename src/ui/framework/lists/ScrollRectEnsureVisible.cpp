/*
 * Scrolls a view until a chosen item's centre meets the centre of the mask or viewport. Both
 * `CenterOnItem` calls start the same routine, `Follow`, which chases the item while a tween plays
 * and then glides the rest of the way. `OnEnable` finds the view, so requests before that, or
 * while switched off, start nothing.
 */
#include "ui/framework/lists/ScrollRectEnsureVisible.h"

#include "engine/layout/Layout.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Of the way that is left, in each frame.
constexpr float followShare = 0.5f;

}  // namespace

void ScrollRectEnsureVisible::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, animTime, snap, maskTransform);
}
COMPONENT(ScrollRectEnsureVisible);

void ScrollRectEnsureVisible::OnEnable() {
    view = GetComponent<ScrollView>();
    if (view) view->SetOffset(Vec2(0));
}

void ScrollRectEnsureVisible::CenterOnItem(Ref<RectTransform> target) {
    // The earlier routine is stopped first, or two of them would set the offset in turn.
    centring.Stop();
    if (view && IsActiveAndEnabled()) centring = StartRoutine(Follow(target, nullptr));
}

void ScrollRectEnsureVisible::CenterOnItem(Ref<RectTransform> target, Ref<UITweenController> tween) {
    // Returning before the stop lets a centring that is under way go on.
    if (!tween) return;
    centring.Stop();
    if (view && IsActiveAndEnabled()) centring = StartRoutine(Follow(target, tween));
}

Routine ScrollRectEnsureVisible::Follow(Ref<RectTransform> target, Ref<UITweenController> tween) {
    co_await EndOfFrame();
    // The target is checked again after each wait, as it may vanish meanwhile. Without a tween the
    // loop is skipped.
    while (target && tween && tween->IsPlaying()) {
        // The target offset is found anew in each frame; for an item at rest, a distance of 80
        // shrinks to 40, then 20.
        view->SetOffset(glm::mix(view->GetOffset(), GetOffsetFor(*target), snap ? 1 : followShare));
        co_await NextFrame();
    }
    if (!target) co_return;

    const Vec2 from = view->GetOffset();
    const Vec2 to = GetOffsetFor(*target);
    const Callback<float> move(this, [this, from, to](float share) { view->SetOffset(glm::mix(from, to, share)); });
    const float seconds = snap ? 0 : animTime;
    co_await Ramp(0, 1, seconds, move);
}

Vec2 ScrollRectEnsureVisible::GetOffsetFor(const RectTransform& target) const {
    // The centres below are read from the rectangles, so pending layout has to be applied first.
    Layout::Update();
    const auto findCentre = [this](const RectTransform& rect) {
        const Vec3 world = rect.GetTransform().TransformPoint(Vec3(rect.GetLocalRect().GetCenter(), 0));
        return Vec2(view->GetViewport().GetTransform().InverseTransformPoint(world));
    };
    const Vec2 way = findCentre(target) - findCentre(maskTransform ? *maskTransform : view->GetViewport());
    // The offset grows downwards while local y grows upwards: an item 120 below the middle has a
    // `way.y` of -120 and adds 120.
    const Vec2 offset = view->GetOffset() + Vec2(way.x, -way.y);
    return view->movementType == MovementType::Unrestricted ? offset : glm::clamp(offset, Vec2(0), view->GetRange());
}
