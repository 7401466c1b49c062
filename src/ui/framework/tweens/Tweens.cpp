/*
 * Gives each kind of tween its way to read and write one property of its target. The base class
 * calls `OnUpdate` with the eased progress; `ValueTween` blends `from` and `to` by it and passes
 * the result to the kind's `SetValue`. `GetValue` must read the same property that `SetValue`
 * writes, since `Begin` starts from it and `RestorePrevious` puts it back. `TweenTransform` blends
 * whole poses instead, and `TweenEvent` acts only when it finishes.
 */
#include "ui/framework/tweens/Tweens.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

namespace {

template <class Value>
Value Blend(Value from, Value to, float share) {
    return glm::mix(from, to, share);
}

Color Blend(Color from, Color to, float share) {
    return Mix(from, to, std::clamp(share, 0.f, 1.f));
}

}  // namespace

// A reused tween starts from the value it has reached: one stopped at alpha 0.4 goes on from 0.4.
// It keeps its own easing method and delay, while `Restart` replaces duration, style and curve.
template <class Kind, class Value>
Ref<Kind> ValueTween<Kind, Value>::Begin(SceneObject& object, float seconds, Value end) {
    const std::vector<Ref<Kind>> present = object.GetComponents<Kind>();
    const auto reusable = std::ranges::find(present, 0, [](Ref<Kind> tween) { return tween->tweenGroup; });
    const Ref<Kind> tween = reusable != present.end() ? *reusable : object.AddComponent<Kind>();
    if (reusable == present.end()) tween->RestorePrevious();  // it began to play its defaults when it was enabled
    // This must follow `RestorePrevious`; otherwise a new tween would start from its own default,
    // such as alpha 1, and not from what the object showed.
    tween->SetStartToCurrentValue();
    tween->to = end;
    tween->Restart(seconds);
    return tween;
}

template <class Kind, class Value>
void ValueTween<Kind, Value>::Describe(Fields& f) {
    UITweener::Describe(f);
    FIELDS(f, from, to);
}

template <class Kind, class Value>
void ValueTween<Kind, Value>::OnUpdate(float eased) {
    // Remembered once, before the first write, so later runs do not replace what `RestorePrevious`
    // puts back.
    if (!previous) previous = GetValue();
    SetValue(Blend(from, to, eased));
}

// The member templates are defined in this source file, so each kind needs an explicit
// instantiation here for other files to link against `Begin`.
#define VALUE_TWEEN(Kind, Value)            \
    template class ValueTween<Kind, Value>; \
    COMPONENT(Kind)

VALUE_TWEEN(TweenAlpha, float);
VALUE_TWEEN(TweenColor, Color);
VALUE_TWEEN(TweenPosition, Vec3);
VALUE_TWEEN(TweenRotation, Vec3);
VALUE_TWEEN(TweenScale, Vec3);
VALUE_TWEEN(TweenWidth, float);
VALUE_TWEEN(TweenHeight, float);
VALUE_TWEEN(TweenImageFill, float);
VALUE_TWEEN(TweenLayoutElementPreferredSize, Vec2);
COMPONENT(TweenTransform);
COMPONENT(TweenEvent);

// Looks for the canvas group first, as `SetValue` does, so that both work on the same alpha. With
// neither component it reads 0.
float TweenAlpha::GetValue() const {
    if (const auto group = GetTarget().GetComponent<CanvasGroup>()) return group->GetAlpha();
    const auto graphic = GetTarget().GetComponent<Graphic>();
    return graphic ? graphic->GetColor().a : 0;
}

void TweenAlpha::SetValue(float alpha) {
    alpha = std::clamp(alpha, 0.f, 1.f);
    if (const auto group = GetTarget().GetComponent<CanvasGroup>()) return group->SetAlpha(alpha);
    if (const auto graphic = GetTarget().GetComponent<Graphic>()) graphic->SetAlpha(alpha);
}

Color TweenColor::GetValue() const {
    const auto graphic = GetTarget().GetComponent<Graphic>();
    return graphic ? graphic->GetColor() : Color::Black();
}

void TweenColor::SetValue(Color color) {
    if (const auto graphic = GetTarget().GetComponent<Graphic>()) graphic->SetColor(color);
}

Vec3 TweenPosition::GetValue() const {
    const Vec3 local = GetTarget().GetTransform().GetLocalPosition();
    const RectTransform* rect = GetTarget().FindRect();
    return rect ? Vec3(rect->GetAnchoredPosition(), local.z) : local;
}

void TweenPosition::SetValue(Vec3 position) {
    // The local position carries z. On a rect the anchored position is set after it, so that it
    // has the last word on x and y, the space `GetValue` reads.
    GetTarget().GetTransform().SetLocalPosition(position);
    if (RectTransform* rect = GetTarget().FindRect()) rect->SetAnchoredPosition(Vec2(position));
}

Vec3 TweenRotation::GetValue() const {
    return GetTarget().GetTransform().GetLocalEulerAngles();
}

// Angles are blended as plain numbers: from 350 to 10 the turn runs back through 180, not 20
// degrees forward.
void TweenRotation::SetValue(Vec3 degrees) {
    GetTarget().GetTransform().SetLocalEulerAngles(degrees);
}

Vec3 TweenScale::GetValue() const {
    return GetTarget().GetTransform().GetLocalScale();
}

void TweenScale::SetValue(Vec3 scale) {
    GetTarget().GetTransform().SetLocalScale(scale);
}

float TweenWidth::GetValue() const {
    return GetTarget().GetRect().GetSize().x;
}

void TweenWidth::SetValue(float width) {
    RectTransform& rect = GetTarget().GetRect();
    // The other axis is read back at each step, so a width and a height tween can run on one
    // object together.
    rect.SetSize({width, rect.GetSize().y});
}

float TweenHeight::GetValue() const {
    return GetTarget().GetRect().GetSize().y;
}

void TweenHeight::SetValue(float height) {
    RectTransform& rect = GetTarget().GetRect();
    rect.SetSize({rect.GetSize().x, height});
}

float TweenImageFill::GetValue() const {
    const auto image = GetTarget().GetComponent<Image>();
    return image ? image->GetFillAmount() : 0;
}

void TweenImageFill::SetValue(float amount) {
    if (const auto image = GetTarget().GetComponent<Image>()) image->SetFillAmount(std::clamp(amount, 0.f, 1.f));
}

void TweenLayoutElementPreferredSize::Describe(Fields& f) {
    ValueTween::Describe(f);
    FIELDS(f, useWidth, useHeight);
}

Vec2 TweenLayoutElementPreferredSize::GetValue() const {
    const auto element = GetTarget().GetComponent<LayoutElement>();
    if (!element) return Vec2(0);
    return {element->GetLayoutSize(Horizontal).preferred, element->GetLayoutSize(Vertical).preferred};
}

// Both switches are off by default, and until one is on the tween writes nothing.
void TweenLayoutElementPreferredSize::SetValue(Vec2 size) {
    const auto element = GetTarget().GetComponent<LayoutElement>();
    if (element && useWidth) element->SetPreferred(Horizontal, size.x);
    if (element && useHeight) element->SetPreferred(Vertical, size.y);
}

void TweenTransform::Describe(Fields& f) {
    UITweener::Describe(f);
    FIELDS(f, from, to);
}

// Position and rotation are in world space, but the scale is local, so parents of different scale
// still affect the visible size.
TweenTransform::Pose TweenTransform::GetPose(const Transform& transform) {
    return {transform.GetPosition(), transform.GetRotation(), transform.GetLocalScale()};
}

void TweenTransform::OnUpdate(float eased) {
    if (!to) return;
    Transform& transform = GetTransform();
    // Kept for later runs too: without `from`, a replay starts at this first pose and not where
    // the object stands by then.
    if (!firstPose) firstPose = GetPose(transform);
    // Both ends are read at each update, so the tween follows a `from` or `to` that moves.
    const Pose start = from ? GetPose(*from) : *firstPose;
    const Pose end = GetPose(*to);
    transform.SetPosition(glm::mix(start.position, end.position, eased));
    transform.SetRotation(glm::slerp(start.rotation, end.rotation, eased));
    transform.SetLocalScale(glm::mix(start.scale, end.scale, eased));
}

TweenEvent::TweenEvent() {
    // Above zero, so that the callback does not fire inside `Play` itself: `Advance(0)` finishes
    // at once only when the duration is zero. A frame of 0.016 s then gives a step of 16 and
    // finishes it.
    duration = 0.001f;
}

void TweenEvent::Describe(Fields& f) {
    UITweener::Describe(f);
    FIELDS(f, callback);
}
