#pragma once

#include "core/json/Json.h"

namespace QZUtils {

/// Returns an object's field, or null if it has none of that name. All field readers fetch with this. The definition is
/// weak, so that a test can replace it with one that notes which keys are asked for.
const JsonValue* FindField(const JsonObject& object, std::string_view key);
/// Throws `FieldError` in place of returning null.
const JsonValue& RequireField(const JsonObject& object, std::string_view key);

}  // namespace QZUtils
