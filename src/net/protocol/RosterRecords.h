#pragma once

#include "net/protocol/Message.h"

// Which superstars and weapons the player owns. `WrestlerItem` and `WeaponItem` read and write their records.

struct AllWeaponsMessage {
    static constexpr MessageType type = "12100";
    JsonArray weapons;

    void Describe(WireFields& f) { f("weapons", weapons); }
};

struct WeaponLimitMessage {
    static constexpr MessageType type = "12104";
    int limit = 0;

    void Describe(WireFields& f) { f("limit", limit); }
};

/// Its reply also carries the limit.
struct GetAllWeaponsRequest {
    static constexpr std::string_view path = "weapons/get_all/";
    static constexpr bool isQuery = true;
    using Reply = AllWeaponsMessage;
};

/// Its records name their weapons by unique id, so the weapons must have arrived first.
struct AllWrestlersMessage {
    static constexpr MessageType type = "7004";
    JsonArray wrestlers;

    void Describe(WireFields& f) {
        f.Group("roster", [this](WireFields& roster) { roster.JsonText("wrestler_data", wrestlers); });
    }
};

struct GetWrestlersRequest {
    static constexpr std::string_view path = "yk_multiplayer/superstars/get/";
    static constexpr bool isQuery = true;
    using Reply = AllWrestlersMessage;
};

struct LegacyRosterMessage {
    static constexpr MessageType type = "7014";
    JsonArray wrestlers;
    /// All amounts, because an upgrade may refund some.
    std::map<std::string, int> amounts;

    void Describe(WireFields& f) {
        f("wrestlers", wrestlers);
        f.JsonText("amounts", amounts);
    }
};

/// Brings the stored roster up to the tuning table's "RosterUpgradeVersion", and tells it. To ask again is harmless.
struct UpdateLegacyRosterRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/update_legacy_roster/";
    static constexpr bool isQuery = true;
    using Reply = LegacyRosterMessage;
};

/// The payload of the messages that add or remove one superstar.
struct RosterChange {
    JsonObject wrestler;
    /// What `GRAnalyticsTransaction` reads and writes.
    std::optional<JsonObject> transaction;

    void Describe(WireFields& f) {
        f("wrestler", wrestler);
        f("transaction", transaction);
    }
};

struct WrestlerRecruitedMessage : RosterChange {
    static constexpr MessageType type = "7007";
};

struct WrestlerRemovedMessage : RosterChange {
    static constexpr MessageType type = "7010";
};

struct WrestlerUnlockedMessage : RosterChange {
    static constexpr MessageType type = "7013";
};

/// Superstars that have changed as a side effect of something else. A record may be partial.
struct WrestlersUpdatedMessage {
    static constexpr MessageType type = "7011";
    JsonArray wrestlers;

    void Describe(WireFields& f) { f("wrestlers", wrestlers); }
};

/// Spends one copy of the poster and the form's price.
struct RecruitWrestlerRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/recruit/";
    using Reply = WrestlerRecruitedMessage;
    std::string posterId;

    void Describe(WireFields& f) { f("poster_id", posterId); }
};

/// Spends the form's shards and its price.
struct UnlockWrestlerRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/unlock/";
    using Reply = WrestlerUnlockedMessage;
    std::string characterId;

    void Describe(WireFields& f) { f("character_id", characterId); }
};
