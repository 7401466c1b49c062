#pragma once

#include <boost/json.hpp>

#include <optional>
#include <string>
#include <string_view>

// Objects keep the order of their keys. Remove a key with `stable_erase`: plain `erase` reorders.
using JsonValue = boost::json::value;
using JsonObject = boost::json::object;
using JsonArray = boost::json::array;

// In both directions, bytes that are no UTF-8 and halves of surrogate pairs become U+FFFD, so that one broken name
// never voids a whole document.

/// Throws with reason, line and column when `text` is not JSON. A byte-order mark is skipped. The values are allocated
/// from `storage`.
JsonValue ParseJsonOrThrow(std::string_view text, boost::json::storage_ptr storage = {});
/// Empty when `text` is not JSON.
std::optional<JsonValue> ParseJson(std::string_view text, boost::json::storage_ptr storage = {});

/// Compact text in which fractions read as people write them and stay fractions: 2.0, never 2E0 or 2.
std::string WriteJson(const JsonValue& value);
