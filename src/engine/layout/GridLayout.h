#pragma once

#include "engine/layout/LayoutGroup.h"

/// Puts children into cells of one size, row by row from the upper left.
class GridLayout : public LayoutGroup {
public:
    void Describe(Fields& f) override;

    LayoutSize GetLayoutSize(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    int CountColumns() const;
    /// The room that so many cells take side by side.
    float GetSpan(Axis axis, int cells) const;
    int CountRows(size_t items) const;

    Vec2 cell{100};
    /// With 0, there are as many columns as fit the width.
    int columns = 0;
};
