#pragma once

#include "engine/layout/LayoutGroup.h"

/// Gives its object the size that its content prefers: a label's text, or the children of a row or column.
class SizeFitter : public LayoutController {
public:
    void Describe(Fields& f) override;

    bool Fits(Axis axis) const { return axis == Horizontal ? fitWidth : fitHeight; }
    void SetFits(Axis axis, bool value);

    void Arrange(Axis axis) override;
    void OnParentChanged() override { MarkDirty(); }

private:
    bool fitWidth = false;
    bool fitHeight = false;
};
