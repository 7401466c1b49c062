/*
 * Wraps children into lines by their preferred sizes. `BreakLines` does the measuring and leaves
 * its result in `items` and `lineSizes`. Both the height request and `Arrange` call it anew, so
 * neither works with lines broken for an earlier width.
 */
#include "ui/framework/layout/FlowLayout.h"

#include "engine/layout/Layout.h"
#include "engine/templates/TemplateNode.h"

COMPONENT(FlowLayout);

namespace {

void BuildFlow(TemplateNode& node, JsonView children) {
    node.GetObject().GetRect();
    node.GetObject().GetOrAddComponent<FlowLayout>();
    node.BuildChildren(children);
}
TEMPLATE_WORD("flow", BuildFlow);

}  // namespace

float FlowLayout::BreakLines() {
    constexpr float roundingNoise = 0.01f;
    const float room = std::max(GetRoom(Horizontal), 0.0f);
    items.clear();
    lineSizes.clear();
    for (SceneObject* child : CollectChildren()) {
        const Vec2 size(std::min(Layout::Measure(*child, Horizontal).preferred, room),
                        Layout::Measure(*child, Vertical).preferred);
        // With room 100 and spacing 10, widths 40, 45 and 30 give two lines: 40 + 10 + 45 = 95
        // fits, but 95 + 10 + 30 = 135 does not.
        const bool fits = !lineSizes.empty() && lineSizes.back().x + GetSpacing().x + size.x <= room + roundingNoise;
        const float start = fits ? lineSizes.back().x + GetSpacing().x : 0;
        if (!fits) lineSizes.emplace_back(0);
        lineSizes.back() = {start + size.x, std::max(lineSizes.back().y, size.y)};
        items.push_back({child, size, lineSizes.size() - 1, start});
    }
    // Starting one spacing below zero makes up for the one added before the first line. Without
    // children the result is negative and becomes 0.
    float height = -GetSpacing().y;
    for (const Vec2 line : lineSizes) height += GetSpacing().y + line.y;
    return std::max(height, 0.0f);
}

LayoutSize FlowLayout::GetLayoutSize(Axis axis) {
    if (axis == Horizontal) return {.min = 0, .flexible = 1};
    const float height = BreakLines() + GetPaddingAlong(Vertical);
    return {.min = height, .preferred = height};
}

void FlowLayout::Arrange(Axis axis) {
    float top = std::max(Align(Vertical, BreakLines()), 0.0f);
    size_t line = 0;
    for (const Item& item : items) {
        // Items are stored line by line, so one step at each change is enough.
        if (item.line != line) top += lineSizes[line++].y + GetSpacing().y;
        const Vec2 start(Align(Horizontal, lineSizes[line].x) + item.start,
                         top + (lineSizes[line].y - item.size.y) / 2);
        PlaceChild(*item.object, axis, start[axis], item.size[axis]);
    }
}
