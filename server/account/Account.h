#pragma once

#include "net/protocol/WireFields.h"

/// What the account requests have told the server about a player: `call.State<Account>()`.
struct Account {
    static constexpr std::string_view stateKey = "account";
    /// In Unix seconds.
    int64_t createdAt = 0;
    std::string gcId;
    std::string gpsId;
    std::string globalChatId;

    void Describe(WireFields& f) {
        f("createdAt", createdAt);
        f("gcId", gcId);
        f("gpsId", gpsId);
        f("globalChatId", globalChatId);
    }
};
