#pragma once

#include "net/protocol/Message.h"

/// The functions that apply the server's messages, by type. Each feature registers its own from its own source file:
///
///     void OnBeltBought(const BeltBoughtMessage& message) { ... }
///     MESSAGE_HANDLER(OnBeltBought);
class MessageHandlers {
public:
    using Handler = std::function<void(const YKMessageResponse&)>;

    template <MessageRecord Record>
    static bool Add(void (*apply)(const Record&)) {
        return Add(Record::type, [apply](const YKMessageResponse& message) { apply(message.Read<Record>()); });
    }
    /// Both throw for a second handler of the type.
    static bool Add(MessageType type, Handler apply);
    static bool AddForRefusals(MessageType type, Handler refused);

    /// The handler for this message, refused or not. Null if there is none.
    static const Handler* Find(const YKMessageResponse& message);
};

/// `function` takes the message's record. It does not run for a refused message.
#define MESSAGE_HANDLER(function) \
    [[maybe_unused]] static const bool function##IsAHandler = MessageHandlers::Add(function)

/// `function` takes the `YKMessageResponse` of a refused `Record`. It replaces the dispatcher's popup, which it may
/// still show with `YKMultiplayer::ShowRefusal`.
#define REFUSAL_HANDLER(Record, function)                          \
    [[maybe_unused]] static const bool function##Handles##Record = \
        MessageHandlers::AddForRefusals(Record::type, function)
