#pragma once

#include <limits>

#include "net/protocol/Message.h"

// The player's game record, the save, and what the server says about the account.

/// The account fields that the server owns, with the stored save.
struct PlayerRecord {
    /// It stands in place of the save of a player who has none yet.
    static constexpr std::string_view newPlayer = "new";

    std::optional<std::string> clientData;
    /// The `savedAt` of the stored save.
    int64_t savedAt = 0;
    std::optional<std::string> playerId;
    std::optional<std::string> name;
    int rankXP = 0;
    std::string gcId;
    std::string gpsId;

    bool isBanned = false;
    /// The number of a `BanType`.
    int banType = -1;
    /// In Unix milliseconds; 0 is for ever.
    int64_t banEnd = 0;
    std::string banReason;

    std::optional<std::string> lastRunRosterUpgradeVersion;
    std::vector<std::string> purchasedBoosts;
    // The remaining times are Unix seconds.
    uint32_t dailyGachaLastReceivedTime = 0;
    uint32_t advertLastRewardedTime = 0;
    JsonObject advertLastRewardedTimes;
    uint32_t adsTheaterExpirationTime = 0;
    int adsTheaterLastWatchedIndex = 0;

    void Describe(WireFields& f) {
        f("client_data", clientData);
        f.Optional("SavedAt", savedAt);
        f("PlayerId", playerId);
        f("Name", name);
        f.Optional("RankXP", rankXP);
        f.Optional("GcID", gcId);
        f.Optional("GpsID", gpsId);
        f.Optional("BanHammer", isBanned);
        f.Optional("BanHammerType", banType, -1);
        f.Optional("BanHammerLength", banEnd);
        f.Optional("BanHammerReason", banReason);
        f("LastRunRosterUpgradeVersion", lastRunRosterUpgradeVersion);
        f.Optional("PurchasedBoosts", purchasedBoosts);
        f.Optional("DailyGachaLastReceivedTime", dailyGachaLastReceivedTime);
        f.Optional("AdvertLastRewardedTime", advertLastRewardedTime);
        f.Optional("AdvertLastRewardedTimeDict", advertLastRewardedTimes);
        f.Optional("AdsTheaterExpirationTime", adsTheaterExpirationTime);
        f.Optional("AdsTheaterLastWatchedIndex", adsTheaterLastWatchedIndex);
    }
};

struct GameRecord {
    int version = 1;
    PlayerRecord playerData;

    void Describe(WireFields& f) {
        f("version", version);
        f("player_data", playerData);
    }
};

struct GetClientDataRequest {
    static constexpr std::string_view path = "yk_multiplayer/get_client_data/";
    using Reply = GameRecord;
};

struct SetClientDataRequest {
    static constexpr std::string_view path = "yk_multiplayer/set_client_data/";
    std::string clientData;
    /// When the client wrote it, in Unix milliseconds. The server refuses a save that is older than the one it has. A
    /// client that does not say writes it now.
    int64_t savedAt = 0;

    void Describe(WireFields& f) {
        f("client_data", clientData);
        f.Optional("saved_at", savedAt);
    }
};

struct PlayerProfileMessage {
    static constexpr MessageType type = "48";
    /// Objects that their keys tell apart: first the player's part in factions, which `IFactions` reads, and then the
    /// running win streak. Not every server sends both.
    std::vector<JsonValue> parts;

    void Describe(WireFields& f) { f.Rest("parts", parts); }
};

struct GetPlayerProfileRequest {
    static constexpr std::string_view path = "yk_multiplayer/get_player_profile/";
    static constexpr bool isQuery = true;
    using Reply = PlayerProfileMessage;
};

/// Its fields mean the same as those of `PlayerRecord`.
struct BanStatusMessage {
    static constexpr MessageType type = "49";
    bool isBanned = false;
    int banType = -1;
    int64_t banEnd = 0;
    std::string banReason;

    void Describe(WireFields& f) {
        f("banned", isBanned);
        f("type", banType);
        f("end", banEnd);
        f("reason", banReason);
    }
};

struct GetDailyGachaTokenRequest {
    static constexpr std::string_view path = "gr_userdata/get_daily_gacha_token/";

    struct Reply {
        static constexpr MessageType type = "3081";
    };
};

/// Pays the reward of a new day.
struct GetDailyRewardsRequest {
    static constexpr std::string_view path = "gr_userdata/get_daily_rewards/";
    /// The day count whose reward the player has opened last, or -1. Until it is today's, today's is told again. A
    /// client that does not say is told once.
    std::optional<int> openedDay;

    struct Reply {
        static constexpr MessageType type = "3080";
        /// The day count, and then each reward as "id:amount".
        JsonArray dayAndRewards;

        void Describe(WireFields& f) { f("rewards", dayAndRewards); }
    };

    void Describe(WireFields& f) { f.Within("opened_day", openedDay, -1, std::numeric_limits<int>::max()); }
};

/// Asks for the amounts with which the first-time flow ends.
struct ResetUserFromTutorialRequest {
    static constexpr std::string_view path = "gr_userdata/reset_user_from_tutorial/";

    struct Reply {
        static constexpr MessageType type = "3082";
    };
};
