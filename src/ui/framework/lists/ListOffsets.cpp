#include "ui/framework/lists/ListOffsets.h"

void ListOffsets::Append(float size) {
    ends.push_back(GetExactStart(GetCount()) + std::max(size, 0.0f));
}

CellRange ListOffsets::FindBetween(float from, float to) const {
    if (to <= 0) return {};
    const auto first = std::ranges::upper_bound(ends, from);
    const auto last = std::ranges::lower_bound(ends, to - gap);  // the cell after it starts at or beyond `to`
    return {static_cast<int>(first - ends.begin()), std::min(static_cast<int>(last - ends.begin()) + 1, GetCount())};
}
