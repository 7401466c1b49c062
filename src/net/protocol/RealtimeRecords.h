#pragma once

#include "net/protocol/Message.h"

// A client holds one WebSocket open, on which the server speaks without being asked. docs/live-channel.md tells how.

/// What the client sends there, at first and whenever its channels change.
struct ChannelSubscription {
    /// Where the socket is opened. The request carries the session's token.
    static constexpr std::string_view path = "realtime/";
    /// For each channel the token of the last message that the client has got, or 0. It gets all newer ones at once.
    std::map<std::string, int64_t> channels;

    void Describe(WireFields& f) { f("channels", channels); }
};

/// What the server sends there.
struct ChannelMessage {
    /// An empty name tells that the client has got all that was said before `token` on all of its channels.
    std::string channel;
    /// It rises with each message. It is also the time in units of 100 ns since 1970, unless messages come too fast.
    int64_t token = 0;
    /// An object is a chat entry. A list holds messages for the dispatcher, and only the server sends one.
    JsonValue payload;

    static constexpr int64_t tokensPerMillisecond = 10'000;

    void Describe(WireFields& f) {
        f("channel", channel);
        f("token", token);
        f.Optional("payload", payload);
    }
};

/// Says something on a channel. It comes back to the speaker like to everybody there.
struct PublishRequest {
    static constexpr std::string_view path = "realtime/publish/";
    std::string channel;
    /// A chat entry of the player's own.
    JsonObject message;

    void Describe(WireFields& f) {
        f("channel", channel);
        f("message", message);
    }
};

/// A page of what was said on a channel.
struct GetChannelHistoryRequest {
    static constexpr std::string_view path = "realtime/history/";
    std::string channel;
    /// The page ends before the message with this token; at the newest message if it is empty. It is a text because a
    /// token is larger than the numbers of a form.
    std::string before;
    int count = 0;

    void Describe(WireFields& f) {
        f("channel", channel);
        f.Optional("before", before);
        f("count", count);
    }

    struct Message {
        JsonValue message;
        int64_t token = 0;

        void Describe(WireFields& f) {
            f("message", message);
            f("timetoken", token);
        }
    };

    struct Reply {
        /// The oldest is the first. Fewer than `count` are the first ones of the channel.
        std::vector<Message> messages;

        void Describe(WireFields& f) { f("messages", messages); }
    };
};
