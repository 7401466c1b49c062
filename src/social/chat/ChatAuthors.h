#pragma once

#include <string>

class ChatChannel;
class ChatEntryInfo;
class GXUIChatEntryItem;

/// What a player can do about somebody who has written in a chat.
namespace ChatAuthors {

/// The message, or in its place a notice that the player has blocked its author.
std::string GetMessageWithPlayerBlocking(const ChatEntryInfo& entry);

/// Opens the menu of another player's message, which leads to his profile, and can block or unblock him and report what
/// he says. A player who is banned from the chat gets none.
void ShowMenu(const GXUIChatEntryItem& tile, const ChatChannel& channel);

}  // namespace ChatAuthors
