#include "core/json/TextValues.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/util/Strings.h"
#include "engine/base/ParseNumber.h"

namespace {

std::string Describe(FieldError::Kind kind, std::string_view key, std::string_view found) {
    constexpr size_t longestQuote = 60;
    found = found.substr(0, longestQuote);
    const std::string place = key.empty() ? "" : fmt::format("key \"{}\": ", key);
    switch (kind) {
    case FieldError::Kind::MissingKey: return place + "missing";
    case FieldError::Kind::WrongKind: return fmt::format("{}wrong kind of value: {}", place, found);
    case FieldError::Kind::BadText: return fmt::format("{}unreadable text: {}", place, found);
    case FieldError::Kind::OutOfRange: return fmt::format("{}out of range: {}", place, found);
    }
    return place;
}

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

template <class T>
std::optional<T> ParseWholeText(std::string_view text) {
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return ParseNumber<T>(text);
}

std::optional<double> ParseFraction(std::string_view text) {
    if (text == "Infinity") return std::numeric_limits<double>::infinity();
    if (text == "-Infinity") return -std::numeric_limits<double>::infinity();
    if (text == "NaN") return std::numeric_limits<double>::quiet_NaN();

    const size_t first = text.find_first_not_of("+-");
    if (first == std::string_view::npos || !(IsDigit(text[first]) || text[first] == '.')) return std::nullopt;
    if (text.find(',') == std::string_view::npos) return ParseWholeText<double>(text);

    const size_t wholeEnd = std::min(text.find_first_of(".eE"), text.size());
    const std::string whole = ReplaceAll(std::string(text.substr(0, wholeEnd)), ",", "");
    return ParseWholeText<double>(whole + std::string(text.substr(wholeEnd)));
}

}  // namespace

FieldError::FieldError(Kind kind, std::string_view key, std::string_view found)
    : std::runtime_error(Describe(kind, key, found)), kind(kind) {}

namespace QZUtils {

template <class T>
std::optional<T> TryParseInvariant(std::string_view text) {
    text = Trim(text);
    if constexpr (std::is_same_v<T, bool>) {
        if (EqualsIgnoringCase(text, "true")) return true;
        if (EqualsIgnoringCase(text, "false")) return false;
        return std::nullopt;
    } else if constexpr (std::is_floating_point_v<T>) {
        return ParseFraction(text);
    } else {
        return ParseWholeText<T>(text);
    }
}

template std::optional<bool> TryParseInvariant(std::string_view);
template std::optional<int16_t> TryParseInvariant(std::string_view);
template std::optional<int32_t> TryParseInvariant(std::string_view);
template std::optional<uint32_t> TryParseInvariant(std::string_view);
template std::optional<int64_t> TryParseInvariant(std::string_view);
template std::optional<uint64_t> TryParseInvariant(std::string_view);
template std::optional<float> TryParseInvariant(std::string_view);
template std::optional<double> TryParseInvariant(std::string_view);

int GetIntValue(std::string_view text, int fallback) {
    return text.empty() ? fallback : RoundHalfUp(ParseInvariant<double>(text));
}

float GetFloatValue(std::string_view text, float fallback) {
    return text.empty() ? fallback : ParseInvariant<float>(text);
}

bool GetBoolValue(std::string_view text, bool fallback) {
    return TryParseInvariant<bool>(text).value_or(fallback);
}

int RoundHalfUp(double number) {
    if (std::isnan(number)) return 0;
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<double>(std::floor(number + 0.5), Limits::min(), Limits::max()));
}

}  // namespace QZUtils
