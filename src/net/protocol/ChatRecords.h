#pragma once

#include "net/protocol/Message.h"

namespace ErrorCode {
/// More than one message a second, or more than ten a minute.
inline constexpr int ChatTooFast = -15001;
/// The player is banned from the chat, or the channel is none of his.
inline constexpr int ChatForbidden = -15002;
}  // namespace ErrorCode

/// In characters. The server cuts what is longer.
inline constexpr int longestChatMessage = 200;

/// Tells the server of a message that nobody should have to read.
struct ReportChatRequest {
    static constexpr std::string_view path = "yk_multiplayer/report_chat/";
    std::string chatterId;
    std::string chatterName;
    /// The channel's name.
    std::string chatroom;
    /// When the message was written, in Unix milliseconds.
    int64_t timestamp = 0;
    std::string content;
    std::string reporterName;

    void Describe(WireFields& f) {
        f("chatter_uuid", chatterId);
        f("chatter_username", chatterName);
        f("chatroom", chatroom);
        f("timestamp", timestamp);
        f("chat_content", content);
        f("reporter_username", reporterName);
    }
};
