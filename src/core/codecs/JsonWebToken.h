#pragma once

#include "core/json/Json.h"
#include "core/time/DateTime.h"

struct JWTHeader {
    JsonObject claims;
    std::string algorithm;
    std::string keyID;
};

struct JWTPayload {
    JsonObject claims;
    DateTime issuedAtTime = zeroDateTime;
    std::string subject;
};

/// The claims of a sign-in service's identity token. The signature is not checked, so what they say may be shown
/// to the player but proves nothing: that is for the server to find out.
class JsonWebToken {
public:
    JWTHeader header;
    JWTPayload payload;

    /// Three runs of URL-safe Base64 between two points.
    static bool IsValidFormat(std::string_view token);

    /// False for a text that is not shaped like a token. Throws for one whose content is unreadable.
    bool Decode(std::string_view token);
    /// Writes the two sets of claims, with a placeholder for a signature.
    std::string ToString() const;
};
