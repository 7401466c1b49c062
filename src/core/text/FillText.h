#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

/// One value for `FillText`: a text, or a whole number, which is grouped as the language wants it.
struct TextValue {
    TextValue(std::convertible_to<std::string_view> auto&& value) : text(std::string_view(value)) {}
    TextValue(std::integral auto number) : text(FormatNumber(static_cast<int64_t>(number))) {}
    TextValue(std::string_view name, TextValue value) : name(name), text(std::move(value.text)) {}

    std::string_view name;
    std::string text;

private:
    static std::string FormatNumber(int64_t number);
};

/// Translates `key`, which may also be a plain text, and fills its placeholders. The first value stands for "{0}" and
/// "<val1>", the second for "{1}" and "<val2>", and a named one also for "<name>". What a value holds is never taken
/// for a placeholder.
///
///     FillText("!!OWNED", {8, 24});
///     FillText("!!ENDS_IN", {{"timer", duration}});
std::string FillText(std::string_view key, std::initializer_list<TextValue> values);
