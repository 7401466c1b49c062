#pragma once

#include <algorithm>
#include <limits>

inline constexpr int highestInt = std::numeric_limits<int>::max();

/// Cuts a number toward zero and stops at the ends of `int`. A level without a price, years of absence and a curve
/// that is followed past its end all give numbers that no int holds.
inline int Saturate(double number) {
    return static_cast<int>(std::clamp<double>(number, -highestInt, highestInt));
}
