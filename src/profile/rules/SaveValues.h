#pragma once

#include <string>

#include "core/json/Json.h"

/// A 64-bit number as the save holds it: a number if a double can hold it exactly, and else its digits as a text,
/// so that no reader rounds it.
template <std::integral Number>
JsonValue WriteLong(Number number) {
    const bool isExact = static_cast<long double>(static_cast<double>(number)) == static_cast<long double>(number);
    return isExact ? JsonValue(number) : JsonValue(std::to_string(number));
}
