#pragma once

#include <string>
#include <variant>

#include "battle/board/tables/GemModifierData.h"

enum class GemSelectionType { Manual, Random };
ENUM_NAMES(GemSelectionType, Manual, Random);

/// What a value column of a trigger script, a boost or a link holds.
using TriggerValue = std::variant<std::string, int, GemType, GemModifier, AffectedPlayer, GemSelectionType>;

/// A whole number, else a member of the first enum that has one of this name, else the text itself.
TriggerValue ParseValData(std::string_view text);

/// An enum member counts as its number and a text as 0.
int ToNumber(const TriggerValue& value);
/// The value as a table writes it.
std::string ToText(const TriggerValue& value);
/// The value as a parameter of a gem modifier.
BoxedValue ToBoxedValue(const TriggerValue& value);

/// The value if it is of this kind, else `fallback`.
template <class Kind>
Kind GetOr(const TriggerValue& value, Kind fallback) {
    const Kind* held = std::get_if<Kind>(&value);
    return held ? *held : fallback;
}

/// "RED" becomes "Red", and "red" stays as it is.
std::string LowerAfterFirstLetter(std::string_view text);
