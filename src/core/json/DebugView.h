#pragma once

#include "core/json/Json.h"

// JSON with one value to a line, for error messages.
namespace QZUtils {

std::string DebugDictToString(const JsonObject& object);
std::string DebugListToString(const JsonArray& list);

/// Throws, with all of `object` in the message, unless it holds `key`.
void AssertKeyExists(const JsonObject& object, std::string_view key);

}  // namespace QZUtils
