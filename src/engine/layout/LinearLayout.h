#pragma once

#include "engine/layout/LayoutGroup.h"

/// Lines children up along one axis. Each gets its preferred size; flexible ones share what is left, and where room
/// is short all shrink towards their minimum. Across the line, children without a size of their own are stretched.
class LinearLayout : public LayoutGroup {
public:
    void Describe(Fields& f) override;

    LayoutSize GetLayoutSize(Axis axis) override;
    void Arrange(Axis axis) override;

protected:
    explicit LinearLayout(Axis direction) : direction(direction) {}

private:
    /// Fills `wishes`, and gives their sum along the line or the largest across it.
    LayoutSize MeasureChildren(const std::vector<SceneObject*>& items, Axis axis);
    void ArrangeAlong(const std::vector<SceneObject*>& items);
    void ArrangeAcross(const std::vector<SceneObject*>& items, Axis axis);

    Axis direction;
    bool stretchChildren = true;
    std::vector<LayoutSize> wishes;
};

/// A row, from left to right.
class HorizontalLayout : public LinearLayout {
public:
    HorizontalLayout() : LinearLayout(Horizontal) {}
};

/// A column, from top to bottom.
class VerticalLayout : public LinearLayout {
public:
    VerticalLayout() : LinearLayout(Vertical) {}
};
