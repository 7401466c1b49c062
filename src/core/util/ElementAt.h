#pragma once

#include <vector>

/// The list's entry for a number or an enum member; an empty one outside the list.
template <class T, class Index>
const T& ElementAt(const std::vector<T>& list, Index index) {
    static const T none{};
    const auto place = static_cast<size_t>(index);
    return place < list.size() ? list[place] : none;
}
