#pragma once

#include <charconv>
#include <optional>
#include <string_view>

/// None unless the whole text is one number that fits the type. The locale plays no part.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}
