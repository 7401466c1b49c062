#pragma once

#include <string>

#include "core/json/Json.h"

class Call;
class ChatEntryInfo;

/// What players say in the chats.
namespace ChatPosts {

/// Returns the entry that others get for `written`, which the player's game has sent: in his own name, dated now, and
/// with a text that is fit to read. Refuses a player who is banned or in too much of a hurry, and a text of which
/// nothing is left.
JsonObject Admit(Call& call, const JsonObject& written);

/// Refuses a player who is banned or in too much of a hurry, whatever he writes to others.
void CheckPace(Call& call);
/// Counts a notice that the server writes into a chat for something that the player does. It refuses only too many in a
/// minute.
void CountText(Call& call);

/// Writes into an entry who says it: a player, or somebody of the cast.
void Sign(Call& call, ChatEntryInfo& entry, const std::string& personId);

}  // namespace ChatPosts
