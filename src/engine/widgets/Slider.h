#pragma once

#include "engine/widgets/Selectable.h"

/// Chooses a number by a knob on a level track. Its action and its event get the new value.
class Slider : public Selectable, public IDragHandler {
public:
    Slider() { holdsOnToFinger = true; }
    void Describe(Fields& f) override;

    void SetValue(float wanted);
    void SetValueWithoutNotify(float wanted);
    void SetRange(float min, float max);
    /// From 0 at the left end to 1.
    float GetNormalizedValue() const;

    Event<float> onValueChanged;

    void OnCreate() override { SetValueWithoutNotify(value); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    float FindShare(const PointerEvent& event) const;

    float value = 0;
    float minValue = 0;
    float maxValue = 1;
    bool wholeNumbers = false;
    /// The way of the knob's middle. The other two are anchored in it.
    Ref<RectTransform> track;
    Ref<RectTransform> fill;
    Ref<RectTransform> knob;

    /// From the finger to the knob, as a share of the track: a knob that is taken by its edge does not jump.
    float grip = 0;
};
