#pragma once

#include "core/json/Json.h"

class Call;

/// What players say in the chats.
namespace ChatPosts {

/// Returns the entry that others get for `written`, which the player's game has sent: in his own name, dated now, and
/// with a text that is fit to read. Refuses a player who is banned or in too much of a hurry, and a text of which
/// nothing is left.
JsonObject Admit(Call& call, const JsonObject& written);

}  // namespace ChatPosts
