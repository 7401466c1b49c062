#pragma once

#include "net/protocol/WireFields.h"

// A request is a record with a `path`. Its `Reply`, if it has one, is a message or a plain record. A message is a
// record with a `type`, and may also arrive beside another reply or as a push. docs/requests.md has a whole example.

/// A decimal number such as "3012", or "<feature id>/<name>".
using MessageType = std::string_view;

template <class T>
concept MessageRecord = requires {
    MessageType(T::type);
};

/// Says nothing but its error code. It carries the refusal of a request whose reply is no message.
struct ServerMessage {
    static constexpr MessageType type = "21";
};

/// Its dictionary goes to the request's callback.
struct ResultMessage {
    static constexpr MessageType type = "1000";
    JsonObject result;

    void Describe(WireFields& f) { f("result", result); }
};

/// The refusals that any request may get. A feature declares its own codes beside its records.
namespace ErrorCode {
inline constexpr int Failed = -1;
inline constexpr int UnknownId = -2;
inline constexpr int TooLittleCurrency = -3;
inline constexpr int NotOwned = -4;
inline constexpr int LimitReached = -5;
inline constexpr int NotNow = -6;
inline constexpr int BadRequest = -7;
}  // namespace ErrorCode

/// A message as it travels: [type, error code, payload...].
struct YKMessageResponse {
    std::string type;
    int errorCode = 0;
    /// Always an array.
    JsonValue payload = JsonArray();

    template <MessageRecord Record>
    static YKMessageResponse Of(const Record& record, int errorCode = 0) {
        YKMessageResponse message{std::string(Record::type), errorCode};
        WireValues::Describe(const_cast<Record&>(record), WireFields(message.payload));
        return message;
    }

    /// Throws `FieldError` when the payload does not fit the record.
    template <MessageRecord Record>
    Record Read() const {
        const WireValues::Document reading(type);
        Record record{};
        WireValues::Describe(record, WireFields(payload, WireSource::Reply));
        return record;
    }

    bool IsRefusal() const { return errorCode < 0; }
};

/// What a request must show. A request record may set `static constexpr RequestAccess access`.
enum class RequestAccess {
    /// An unsigned GET.
    Open,
    /// Signed with the signing key alone.
    Key,
    /// Signed with the key and the nonce that the form's "device_id" got from the pre-authentication.
    Handshake,
    /// Signed with the key and the nonce of a session, whose token it carries. This is the default.
    Session,
};

/// The reply of a request that declares none.
struct NoReply {};

/// What client and server know of a request record, with the defaults filled in.
template <class Request>
struct RequestTraits {
    static auto MakeReply() {
        if constexpr (requires { typename Request::Reply; }) {
            return typename Request::Reply{};
        } else {
            return NoReply{};
        }
    }
    using Reply = decltype(MakeReply());

    static constexpr RequestAccess GetAccess() {
        if constexpr (requires { Request::access; }) return Request::access;
        return RequestAccess::Session;
    }

    /// A request record whose reply is all that it is for has `static constexpr bool isQuery = true`. A plain record is
    /// always that.
    static constexpr bool IsQuery() {
        if constexpr (requires { Request::isQuery; }) return Request::isQuery;
        return !MessageRecord<Reply>;
    }

    /// The message that ends a blocking wait and carries a refusal.
    static constexpr MessageType GetAwaitedType() {
        if constexpr (MessageRecord<Reply>) return Reply::type;
        return ServerMessage::type;
    }
};
