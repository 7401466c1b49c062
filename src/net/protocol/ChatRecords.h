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

/// What the requests below call the chat of all players, of a faction and of its feud. While the gate "chatV2" is on,
/// the game fetches and posts with them, and the server chooses the channel.
enum class ChatRoom { Global, Faction, Feud };

/// Asks for all that was said.
template <ChatRoom room>
struct RoomHistoryRequest {
    static constexpr std::string_view path = std::array<std::string_view, 3>{
        "vx_chat/history/global/", "vx_chat/history/faction/", "vx_chat/history/ffeud/"}[int(room)];
    static constexpr bool isQuery = true;
    /// The player's language, which only the global room asks for.
    std::string locale;

    struct Reply {
        static constexpr MessageType type = std::array<MessageType, 3>{"15001", "15003", "15005"}[int(room)];
        /// The channel on which others hear what is said there.
        std::string channel;
        /// Each is the JSON text of a chat entry, or of an object with the entry as "message" and its "timetoken". The
        /// newest is the first.
        std::vector<std::string> entries;

        void Describe(WireFields& f) {
            f.Group("chat", [this](WireFields& chat) {
                chat("key", channel);
                chat("history", entries);
            });
        }
    };

    void Describe(WireFields& f) { f.Optional("locale", locale); }
};

template <ChatRoom room>
struct RoomPostRequest {
    static constexpr std::string_view path = std::array<std::string_view, 3>{
        "vx_chat/message/global/", "vx_chat/message/faction/", "vx_chat/message/ffeud/"}[int(room)];
    std::string locale;
    /// A chat entry of the player's own.
    JsonObject message;

    struct Reply {
        static constexpr MessageType type = std::array<MessageType, 3>{"15002", "15004", "15006"}[int(room)];
    };

    void Describe(WireFields& f) {
        f.Optional("locale", locale);
        f("message", message);
    }
};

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
