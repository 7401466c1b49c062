#pragma once

#include <optional>
#include <string_view>
#include <vector>

/// Splits the text of a macro's argument list, "a, b, c", into its names.
std::vector<std::string_view> SplitNameList(std::string_view list);

template <class Enum>
struct EnumNames {
    std::vector<std::string_view> names;
    std::vector<Enum> values;
};

/// Lets data name the members of an enum. Stands after the enum, or after the class that holds it:
/// `ENUM_NAMES(Side, Left, Right);`
#define ENUM_NAMES(Enum, ...)                                                           \
    [[maybe_unused]] inline const EnumNames<Enum>& GetEnumNames(Enum) {                 \
        using enum Enum;                                                                \
        static const EnumNames<Enum> names{SplitNameList(#__VA_ARGS__), {__VA_ARGS__}}; \
        return names;                                                                   \
    }                                                                                   \
    static_assert(std::is_enum_v<Enum>)

template <class Enum>
concept NamedEnum = requires(Enum value) {
    GetEnumNames(value);
};

/// The member with exactly this name.
template <NamedEnum Enum>
std::optional<Enum> ParseEnum(std::string_view name) {
    const auto& [names, values] = GetEnumNames(Enum{});
    for (size_t i = 0; i < names.size(); ++i) {
        if (names[i] == name) return values[i];
    }
    return std::nullopt;
}

/// Empty for a value that has no name.
template <NamedEnum Enum>
std::string_view GetEnumName(Enum value) {
    const auto& [names, values] = GetEnumNames(value);
    for (size_t i = 0; i < values.size(); ++i) {
        if (values[i] == value) return names[i];
    }
    return {};
}
