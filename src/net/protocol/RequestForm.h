#pragma once

#include "net/protocol/WireFields.h"

/// The fields of a request as they travel: texts by key, in ascending order.
struct RequestForm {
    static constexpr char nonceKey[] = "unique_nonce";
    static constexpr char signatureKey[] = "signature";
    /// The id of a purchase. Not every client signs it, so it is no part of the signature.
    static constexpr char requestIdKey[] = "request_id";

    std::map<std::string, std::string> fields;

    /// A bool becomes "1" or "0", and a list, map or record its JSON.
    template <class Request>
    static RequestForm Of(const Request& request) {
        return FromJson(ToWire(request).as_object());
    }
    /// Throws `FieldError` for a missing field and for a number that is negative or huge.
    template <class Request>
    Request Read() const {
        return FromWire<Request>(ToWire(fields), WireSource::Form);
    }
    /// Empty for an absent key.
    std::string Get(const std::string& key) const;

    /// None for a broken escape, a repeated key, or a text that is not UTF-8.
    static std::optional<RequestForm> Decode(std::string_view urlEncoded);
    std::string Encode() const;

    /// Call it after the last field is in. The session nonce is empty before the pre-authentication.
    void Sign(std::string_view signingKey, std::string_view sessionNonce);
    bool IsSignedWith(std::string_view signingKey, std::string_view sessionNonce) const;

private:
    static RequestForm FromJson(const JsonObject& object);
    std::string ComputeSignature(std::string_view signingKey, std::string_view sessionNonce) const;
};

/// The headers that client and server agree on, in the lower case in which both look them up.
namespace WireHeader {
inline constexpr char sessionToken[] = "x-session-token";
/// The server's clock in Unix milliseconds.
inline constexpr char serverTime[] = "x-server-time";
/// A client whose time stands still while it waits sends this. A server that was told to delay its reply then names
/// the seconds in `delay` in place of waiting.
inline constexpr char lockstep[] = "x-lockstep";
inline constexpr char delay[] = "x-delay";
/// To such a client, the server also names how many texts it has sent on the session's WebSocket.
inline constexpr char pushes[] = "x-pushes";
}  // namespace WireHeader
