#pragma once

#include <string>
#include <string_view>

#include "core/json/Json.h"

/// Why a server refuses a session, in a reply with the status 401.
namespace SessionEnd {

/// Ours says so when its player has logged in elsewhere. Any other reason means that the session has run out.
inline constexpr char elsewhere[] = "Logged in elsewhere";

inline bool IsElsewhere(std::string_view reply) {
    return ParseJson(reply).value_or(JsonValue()) == JsonValue(JsonObject{{"error", elsewhere}});
}

}  // namespace SessionEnd
