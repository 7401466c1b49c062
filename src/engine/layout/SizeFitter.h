#pragma once

#include "engine/layout/LayoutGroup.h"

/// Gives its object the size that its content prefers: a label's text, or the children of a row or column.
class SizeFitter : public LayoutController {
public:
    void Describe(Fields& f) override;

    bool Fits(Axis axis) const { return axis == Horizontal ? fitWidth : fitHeight; }
    void SetFits(Axis axis, bool value);
    /// Content that prefers more does not get it. Negative for no limit.
    float GetMaxSize(Axis axis) const { return axis == Horizontal ? maxWidth : maxHeight; }

    void Arrange(Axis axis) override;
    void OnParentChanged() override { MarkDirty(); }

private:
    bool fitWidth = false;
    bool fitHeight = false;
    float maxWidth = -1;
    float maxHeight = -1;
};
