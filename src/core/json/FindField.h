#pragma once

#include "core/json/Json.h"

namespace QZUtils {

/// Returns an object's field, or null if it has none of that name. All field readers fetch with this. The definition is
/// weak, so that a test can replace it with one that notes which keys are asked for.
const JsonValue* FindField(const JsonObject& object, std::string_view key);
/// Throws `FieldError` in place of returning null.
const JsonValue& RequireField(const JsonObject& object, std::string_view key);
/// Returns a text as it is, and a number or a flag written out: a spreadsheet may export a cell as either. An absent
/// key and null give none.
std::optional<std::string> FindText(const JsonObject& object, std::string_view key);

}  // namespace QZUtils
