#pragma once

#include "core/QelSingleton.h"
#include "core/json/Json.h"

struct LoginRequest;

/// Who is logged in to the game server, and what their requests are signed with. An app reload ends it.
class Session : public QelSingleton<Session> {
public:
    /// What the server answers, as HTTP status, once the session has ended. The reply says whether its player has
    /// logged in elsewhere.
    static constexpr int endedStatus = 401;

    struct Player {
        std::string playerId;
        /// The log-in of this session made the account.
        bool isNew = false;
    };

    Player player;
    /// "fb" after a log-in by alias.
    std::string authMethod;
    std::string countryCode = "-";
    JsonObject serverSettings;
    bool serverSettingsLoaded = false;
    std::string nonce;
    std::string sessionToken;

    bool PlayerIsLoggedIn() const { return !sessionToken.empty(); }

    // Connection trouble keeps these two waiting behind the dispatcher's retry popup. When the server refuses, they end
    // with `PlayerIsLoggedIn` or `serverSettingsLoaded` false, and the caller tells the player.
    Routine Login(LoginRequest request);
    Routine LoadServerSettings();

    /// The text of a masked setting such as "pnpub"; empty if there is none.
    std::string GetScrambledSetting(std::string_view key) const;
};
