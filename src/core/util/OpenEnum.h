#pragma once

#include "engine/base/EnumNames.h"

/// Like `NAMED_ENUM`, for an enum to which features add members of their own with `GetOrAddMember`.
#define OPEN_ENUM(Enum, ...)                                                      \
    enum class Enum { __VA_ARGS__ };                                              \
    inline EnumNames<Enum>& GetEnumNames(Enum) {                                  \
        using enum Enum;                                                          \
        static EnumNames<Enum> names{SplitNameList(#__VA_ARGS__), {__VA_ARGS__}}; \
        return names;                                                             \
    }                                                                             \
    static_assert(true)

/// Returns the member with this name, which is a literal. A new name gets the next free value, and data may use it like
/// the others. Features call this while the program starts, before anything reads data.
template <NamedEnum Enum>
Enum GetOrAddMember(std::string_view name) {
    if (const std::optional<Enum> member = ParseEnum<Enum>(name)) return *member;
    auto& [names, values] = GetEnumNames(Enum{});
    names.push_back(name);
    values.push_back(static_cast<Enum>(static_cast<int>(values.back()) + 1));
    return values.back();
}
