#pragma once

#include "engine/layout/LayoutGroup.h"

/// Sets its children like the words of a text: side by side at their own sizes, and on a new line where the width is
/// used up. Its word is `"flow": [...]`.
class FlowLayout : public LayoutGroup {
public:
    LayoutSize GetLayoutSize(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    struct Item {
        SceneObject* object;
        Vec2 size;
        size_t line;
        /// From the beginning of its line.
        float start;
    };

    /// Fills `items` and `lineSizes`, and gives the height of all lines.
    float BreakLines();

    std::vector<Item> items;
    std::vector<Vec2> lineSizes;
};
