#pragma once

#include <string>

class Call;

/// The cast talks in the global chats now and then, so that one player alone does not find them empty.
namespace CastTalk {

/// Somebody of the cast may answer the player, who has just written there.
void Hear(Call& call, const std::string& channel, const std::string& playerName);

}  // namespace CastTalk
