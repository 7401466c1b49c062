#pragma once

#include <memory>
#include <string>
#include <vector>

class ChatEntryInfo;
struct NewButtonContext;

/// What a player can do about somebody who has written in a chat.
namespace ChatAuthors {

/// The message, or in its place a notice that the player has blocked its author.
std::string GetMessageWithPlayerBlocking(const ChatEntryInfo& entry);

/// What the menu of another player's message offers beside his profile: to block or unblock him, and to report what he
/// says. `chatroom` is the channel's name.
std::vector<NewButtonContext> MakeMenu(std::shared_ptr<const ChatEntryInfo> entry, std::string chatroom);

}  // namespace ChatAuthors
