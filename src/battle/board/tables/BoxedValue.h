#pragma once

#include <string>
#include <variant>

#include "battle/board/rules/core/GemType.h"

/// A parameter of a gem modifier, as a move's data gives it.
using BoxedValue = std::variant<std::monostate, int, float, bool, GemType, GemModifier, std::string>;

inline int GetWholeNumber(const BoxedValue& value, int fallback) {
    const int* number = std::get_if<int>(&value);
    return number ? *number : fallback;
}
