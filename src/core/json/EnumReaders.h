#pragma once

#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"
#include "engine/base/EnumNames.h"

namespace QZUtils {

/// Takes a member's name in its exact case, a number (even one that no member has), or several names between
/// commas, whose bits are combined.
template <NamedEnum Enum>
std::optional<Enum> TryParseEnum(std::string_view text) {
    if (const std::optional<Enum> member = ParseEnum<Enum>(text)) return member;
    if (const std::optional<int> number = TryParseInvariant<int>(text)) return static_cast<Enum>(*number);

    int bits = 0;
    for (const std::string& name : SplitTrimmed(text, ',')) {
        const std::optional<Enum> member = ParseEnum<Enum>(name);
        if (!member) return std::nullopt;
        bits |= static_cast<int>(*member);
    }
    return static_cast<Enum>(bits);
}

template <NamedEnum Enum>
Enum LoadEnum(const JsonObject& object, std::string_view key) {
    const std::string text = LoadString(object, key);
    if (const std::optional<Enum> value = TryParseEnum<Enum>(text)) return *value;
    throw FieldError(FieldError::Kind::BadText, key, text);
}

/// Absent and null give `fallback`; an empty text throws.
template <NamedEnum Enum>
Enum LoadEnum(const JsonObject& object, std::string_view key, Enum fallback) {
    return TryLoadString(object, key) ? LoadEnum<Enum>(object, key) : fallback;
}

}  // namespace QZUtils
