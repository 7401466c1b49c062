#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// What lies below its object is drawn and hit only inside the object's upright rectangle.
class Mask final : public Component {
public:
    void Describe(Fields& f) override;

    /// In world space.
    Rect GetClipRect() const;

    void OnEnable() override { GetObject().MarkChanged(); }
    void OnDisable() override { GetObject().MarkChanged(); }

    /// How far beyond the rectangle things are still shown, for example their ink.
    float maskMargin = 0;
};
