#pragma once

#include <string>
#include <string_view>

#include "core/util/Strings.h"

/// The names of the channels on which the server speaks without being asked.
namespace Channels {

/// What the names of the global channels begin with.
inline constexpr std::string_view global = "ChatGlobal";

/// Messages of the server to one player. Only the server posts there.
inline std::string OfPlayer(std::string_view playerId) {
    return fmt::format("user_{}", playerId);
}
inline std::string OfFaction(std::string_view factionId) {
    return fmt::format("Chat{}", factionId);
}
/// The members of a faction who take part in its feud.
inline std::string OfFeud(std::string_view factionId) {
    return fmt::format("Chat{}_$FactionFeud", factionId);
}

}  // namespace Channels
