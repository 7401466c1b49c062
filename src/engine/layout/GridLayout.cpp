#include "engine/layout/GridLayout.h"

#include <algorithm>

#include "engine/templates/Fields.h"

COMPONENT(GridLayout);

void GridLayout::Describe(Fields& f) {
    LayoutGroup::Describe(f);
    FIELDS(f, cell, columns);
}

int GridLayout::CountColumns() const {
    constexpr float roundingNoise = 0.01f;
    if (columns > 0) return columns;
    const float step = std::max(cell.x + GetSpacing().x, 1.0f);
    return std::max(1, static_cast<int>((GetRoom(Horizontal) + GetSpacing().x + roundingNoise) / step));
}

int GridLayout::CountRows(size_t items) const {
    return (static_cast<int>(items) + CountColumns() - 1) / CountColumns();
}

float GridLayout::GetSpan(Axis axis, int cells) const {
    return cells * cell[axis] + std::max(cells - 1, 0) * GetSpacing()[axis];
}

LayoutSize GridLayout::GetLayoutSize(Axis axis) {
    const size_t items = CollectChildren().size();
    const auto getSize = [&](int cells) { return GetSpan(axis, cells) + GetPaddingAlong(axis); };
    if (axis == Horizontal && columns <= 0) return {.min = getSize(1), .preferred = getSize(items)};
    const float size = getSize(axis == Horizontal ? columns : CountRows(items));
    return {.min = size, .preferred = size};
}

void GridLayout::Arrange(Axis axis) {
    const std::vector<SceneObject*>& items = CollectChildren();
    const int perRow = CountColumns();
    const float first =
        std::max(Align(axis, GetSpan(axis, axis == Horizontal ? perRow : CountRows(items.size()))), 0.0f);
    for (size_t i = 0; i < items.size(); ++i) {
        const size_t line = axis == Horizontal ? i % perRow : i / perRow;
        PlaceChild(*items[i], axis, first + line * (cell[axis] + GetSpacing()[axis]), cell[axis]);
    }
}
