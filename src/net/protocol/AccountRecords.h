#pragma once

#include "net/protocol/Message.h"

enum class LoginType { GENERIC, SOCIAL };

struct PreAuthRequest {
    static constexpr std::string_view path = "account/preAuth/";
    static constexpr RequestAccess access = RequestAccess::Key;
    std::string deviceId;

    void Describe(WireFields& f) { f("device_id", deviceId); }

    struct Reply {
        /// The log-in and all requests of its session are signed with it.
        std::string nonce;

        void Describe(WireFields& f) {
            f.Group("data", [this](WireFields& data) { data("nonce", nonce); });
        }
    };
};

struct LoginRequest {
    static constexpr std::string_view path = "account/auth/";
    static constexpr RequestAccess access = RequestAccess::Handshake;
    std::string deviceId;
    /// "fb_" or "ai_" and the user's id there. An alias that the server knows wins over the device.
    std::string aliasId;
    std::string platformId;
    std::string adId;
    /// The ids of the blueprint variants, joined with commas.
    std::string variants;

    void Describe(WireFields& f) {
        f("device_id", deviceId);
        f.Optional("alias_id", aliasId);
        f.Optional("platform_id", platformId);
        f.Optional("ad_id", adId);
        f.Optional("variants", variants);
    }

    struct Reply {
        /// "fb" after a log-in by alias, else "device".
        std::string authMethod;
        std::string userId;
        std::string sessionToken;
        bool isNew = false;
        std::string countryCode = "-";

        void Describe(WireFields& f) {
            f.Group("data", [this](WireFields& data) {
                data("auth_method", authMethod);
                data("user_id", userId);
                data("session_token", sessionToken);
            });
            f("is_new", isNew);
            f.Optional("country_code", countryCode, "-");
        }
    };
};

/// Asks whether an account holds an alias, and whether that is the player's own.
struct CheckAuthRequest {
    static constexpr std::string_view path = "account/checkAuth/";
    static constexpr RequestAccess access = RequestAccess::Open;
    std::string connectId;
    LoginType loginType = LoginType::SOCIAL;

    void Describe(WireFields& f) {
        f("connect_id", connectId);
        f("type", loginType);
    }

    struct Reply {
        /// No account holds it.
        bool isNew = true;
        /// Empty unless the player holds it.
        std::string userId;

        void Describe(WireFields& f) {
            f.Group("data", [this](WireFields& data) {
                data("is_new", isNew);
                data("user_id", userId);
            });
        }
    };
};

/// Gives the player's account an alias that no other account holds.
struct ConnectAuthRequest {
    static constexpr std::string_view path = "account/connectAuth/";
    std::string connectId;
    LoginType loginType = LoginType::SOCIAL;

    void Describe(WireFields& f) {
        f("connect_id", connectId);
        f("login_type", loginType);
    }
};

/// Moves an alias to the player's account. Once that gives it up, it leads to the earlier account again.
struct RemapAuthRequest : ConnectAuthRequest {
    static constexpr std::string_view path = "account/remapAuth/";
};

/// Signs the device out of an alias. The alias still leads to the player if this device would not find him without it.
struct DisconnectAuthRequest {
    static constexpr std::string_view path = "account/disconnectAuth";
    std::string connectId;
    LoginType loginType = LoginType::SOCIAL;

    void Describe(WireFields& f) {
        f("connect_id", connectId);
        f("type", loginType);
    }

    struct Reply {
        /// The player whom the device finds from now on. Empty if it has none of its own.
        std::string userId;

        void Describe(WireFields& f) {
            f.Group("data", [this](WireFields& data) { data("user_id", userId); });
        }
    };
};

struct ReportPlatformIdRequest {
    static constexpr std::string_view path = "account/reportPlatformID/";
    std::string deviceId;
    std::string gcId;
    std::string gpsId;

    void Describe(WireFields& f) {
        f("player_id", deviceId);
        f("gc_id", gcId);
        f("gps_id", gpsId);
    }
};

struct UpdateChatRequest {
    static constexpr std::string_view path = "account/update_chat/";
    /// The language and the number of the global channel: "EN3".
    std::string globalChatId;

    void Describe(WireFields& f) { f("global_chat_id", globalChatId); }
};
