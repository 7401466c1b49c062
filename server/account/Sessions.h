#pragma once

#include "net/protocol/Message.h"

class Database;
struct RequestForm;

/// Who may send requests. A device gets a nonce, logs in with it and gets a session. A player has one session at a
/// time, so that two games never write one save in turns.
class Sessions {
public:
    struct Caller {
        /// Empty for a request that needs no session.
        std::string playerId;
        /// What the request must be signed with, beside the signing key.
        std::string nonce;
    };

    /// None if the request lacks the handshake or the session that `access` asks for.
    static std::optional<Caller> Identify(Database& db, RequestAccess access, const RequestForm& form,
                                          std::string_view sessionToken);
    /// Returns the device's new nonce.
    static std::string BeginHandshake(Database& db, std::string_view deviceId);
    /// Returns the token of the new session, which ends the player's old one.
    static std::string Open(Database& db, std::string_view deviceId, std::string_view playerId);
    /// Whether a newer session of the same player has ended this one.
    static bool WasReplaced(Database& db, std::string_view sessionToken);
    /// Returns the device on which the player has a session, or an empty text if that device is about to log in again.
    static std::string GetDevice(Database& db, std::string_view playerId);
};
