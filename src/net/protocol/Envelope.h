#pragma once

#include "net/protocol/Message.h"

/// The body of a reply: {"success": true, "data": [messages]}, or the fields of a plain record beside "success".
struct Envelope {
    std::vector<YKMessageResponse> messages;
    /// The fields of a reply that is no message.
    JsonObject fields;

    /// None for anything but a good envelope, also for {"error": ...}.
    static std::optional<Envelope> Parse(std::string_view body);
    std::string Write() const;
    static std::string WriteError(std::string_view reason);

    /// Takes a list of messages or a single one, and gives none for anything else. A malformed message is left out.
    static std::optional<std::vector<YKMessageResponse>> ReadMessages(const JsonValue& json);

    static JsonValue WriteMessages(std::span<const YKMessageResponse> messages);

    /// The code of the first refused message, or 0.
    int GetErrorCode() const;
    /// The last message of this type, or null.
    const YKMessageResponse* Find(MessageType type) const;

    /// Throws when the reply is not in the envelope or does not fit its record.
    template <class Reply>
    Reply Read() const {
        if constexpr (MessageRecord<Reply>) {
            return Require(Reply::type).template Read<Reply>();
        } else {
            return FromWire<Reply>(fields);
        }
    }

private:
    const YKMessageResponse& Require(MessageType type) const;
};
