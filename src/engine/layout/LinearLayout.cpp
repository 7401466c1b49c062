#include "engine/layout/LinearLayout.h"

#include <algorithm>

#include "engine/layout/Layout.h"
#include "engine/templates/Fields.h"

COMPONENT(HorizontalLayout);
COMPONENT(VerticalLayout);

void LinearLayout::Describe(Fields& f) {
    LayoutGroup::Describe(f);
    FIELDS(f, stretchChildren);
}

LayoutSize LinearLayout::MeasureChildren(const std::vector<SceneObject*>& items, Axis axis) {
    const bool along = axis == direction;
    const float gaps = along && !items.empty() ? GetSpacing()[axis] * (items.size() - 1) : 0;
    LayoutSize total{gaps, gaps, 0};
    wishes.clear();
    for (SceneObject* item : items) {
        const LayoutSize wish = wishes.emplace_back(Layout::Measure(*item, axis));
        total.min = along ? total.min + wish.min : std::max(total.min, wish.min);
        total.preferred = along ? total.preferred + wish.preferred : std::max(total.preferred, wish.preferred);
        total.flexible += std::max(wish.flexible, 0.0f);
    }
    return total;
}

LayoutSize LinearLayout::GetLayoutSize(Axis axis) {
    const LayoutSize total = MeasureChildren(CollectChildren(), axis);
    return {.min = total.min + GetPaddingAlong(axis), .preferred = total.preferred + GetPaddingAlong(axis)};
}

void LinearLayout::Arrange(Axis axis) {
    if (axis == direction) return ArrangeAlong(CollectChildren());
    ArrangeAcross(CollectChildren(), axis);
}

void LinearLayout::ArrangeAlong(const std::vector<SceneObject*>& items) {
    const LayoutSize total = MeasureChildren(items, direction);
    const float room = std::max(GetRoom(direction), total.min);
    const float share = room < total.preferred ? (room - total.min) / (total.preferred - total.min) : 1;
    const float spare = total.flexible > 0 ? std::max(room - total.preferred, 0.0f) : 0;

    float start = std::max(Align(direction, std::min(room, total.preferred) + spare), 0.0f);
    for (size_t i = 0; i < items.size(); ++i) {
        const LayoutSize& wish = wishes[i];
        const float extra = wish.flexible > 0 ? spare * wish.flexible / total.flexible : 0;
        const float size = glm::mix(wish.min, wish.preferred, share) + extra;
        PlaceChild(*items[i], direction, start, size);
        start += size + GetSpacing()[direction];
    }
}

void LinearLayout::ArrangeAcross(const std::vector<SceneObject*>& items, Axis axis) {
    const float room = GetRoom(axis);
    for (SceneObject* item : items) {
        const LayoutSize wish = Layout::Measure(*item, axis);
        const bool stretches = wish.flexible > 0 || (stretchChildren && wish.flexible < 0);
        const float size = std::max(wish.min, stretches ? room : std::min(wish.preferred, room));
        PlaceChild(*item, axis, Align(axis, size), size);
    }
}
