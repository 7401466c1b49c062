/*
 * Turns a pointer's place into a share of the track, the share into a value, and the value into
 * anchors for the fill and the knob. Presses and drags end in `SetValue`, which tells listeners.
 * `SetValueWithoutNotify` does the rounding, clamping and moving for it.
 */
#include "engine/widgets/Slider.h"

#include "engine/input/HitTest.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

void Slider::Describe(Fields& f) {
    Selectable::Describe(f);
    FIELDS(f, value, minValue, maxValue, wholeNumbers, track, fill, knob);
}
COMPONENT(Slider);

void Slider::SetValue(float wanted) {
    const float before = value;
    SetValueWithoutNotify(wanted);
    // Compared after rounding and clamping, so a drag within one whole step tells nobody.
    if (value == before) return;
    onValueChanged.Raise(value);
    CallAction(value);
}

void Slider::SetValueWithoutNotify(float wanted) {
    // `std::clamp` needs an upper bound not below the lower, hence the inner max.
    value = std::clamp(wholeNumbers ? std::round(wanted) : wanted, minValue, std::max(minValue, maxValue));
    const float share = GetNormalizedValue();
    if (fill) fill->SetAnchors(fill->GetAnchorMin(), {share, fill->GetAnchorMax().y});
    if (knob) knob->SetAnchors({share, knob->GetAnchorMin().y}, {share, knob->GetAnchorMax().y});
}

void Slider::SetRange(float min, float max) {
    minValue = min;
    maxValue = max;
    SetValue(value);
}

float Slider::GetNormalizedValue() const {
    return maxValue > minValue ? (value - minValue) / (maxValue - minValue) : 0;
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    const bool isOnKnob = knob && knob->GetLocalRect().Contains(ScreenToLocalPoint(knob->GetObject(), event.position));
    // With the knob at 0.5 and the finger at 0.53, this is -0.03, which `OnDrag` adds back.
    grip = isOnKnob ? GetNormalizedValue() - FindShare(event) : 0;
    if (!isOnKnob) OnDrag(event);
}

void Slider::OnPointerUp(PointerEvent& event) {
    Selectable::OnPointerUp(event);
    if (!event.cancelled) Accept();
}

void Slider::OnDrag(PointerEvent& event) {
    if (IsInteractable()) SetValue(std::lerp(minValue, maxValue, FindShare(event) + grip));
}

float Slider::FindShare(const PointerEvent& event) const {
    const RectTransform& way = track ? *track : GetRect();
    const Rect rect = way.GetLocalRect();
    // The floor of 1 avoids dividing by an empty width.
    return (ScreenToLocalPoint(way.GetObject(), event.position).x - rect.min.x) / std::max(rect.size.x, 1.0f);
}
