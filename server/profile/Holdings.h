#pragma once

#include "net/protocol/WireFields.h"

// What the server stores of a player. Handlers read and change the first two through `StoredPlayer`.

struct Holdings {
    static constexpr std::string_view stateKey = "holdings";
    std::map<std::string, int> amounts;
    /// When each regenerating currency last grew, in Unix seconds; 0 while its bank is full.
    std::map<std::string, uint32_t> regenerationTimes;
    int rankXP = 0;
    /// A poster that was spent stays at 0 copies.
    std::map<std::string, int> posters;
    std::vector<std::string> skins;

    void Describe(WireFields& f) {
        f("amounts", amounts);
        f("regenerationTimes", regenerationTimes);
        f("rankXP", rankXP);
        f("posters", posters);
        f("skins", skins);
    }
};

struct StoredCollection {
    static constexpr std::string_view stateKey = "collection";
    std::vector<JsonObject> wrestlers;
    std::vector<JsonObject> weapons;
    /// Superstars and weapons are numbered from one counter, so no unique id is ever used twice.
    int lastUniqueId = 0;

    void Describe(WireFields& f) {
        f("wrestlers", wrestlers);
        f("weapons", weapons);
        f("lastUniqueId", lastUniqueId);
    }
};

/// The superstars that fight for the player's faction in a feud, by their groups. Meanwhile they are not healed and do
/// not fight elsewhere.
struct FeudBooking {
    static constexpr std::string_view stateKey = "feudBooking";
    std::vector<std::string> groupIds;

    void Describe(WireFields& f) { f("groupIds", groupIds); }
};

/// The client's save, which the server keeps without reading it.
struct StoredSave {
    static constexpr std::string_view stateKey = "save";
    /// It is empty until the first save.
    std::string text;
    int64_t savedAt = 0;

    void Describe(WireFields& f) {
        f("text", text);
        f("savedAt", savedAt);
    }
};

/// The account's standing in the game. The fields that `PlayerRecord` has too mean the same as there.
struct PlayerStanding {
    static constexpr std::string_view stateKey = "standing";
    /// It is empty until the player has chosen one.
    std::string name;
    bool isBanned = false;
    int banType = -1;
    int64_t banEnd = 0;
    std::string banReason;
    std::optional<std::string> lastRunRosterUpgradeVersion;
    std::vector<std::string> purchasedBoosts;
    uint32_t dailyGachaLastReceivedTime = 0;
    int weaponLimit = 0;
    bool wasResetFromTutorial = false;

    void Describe(WireFields& f) {
        f("name", name);
        f("isBanned", isBanned);
        f("banType", banType);
        f("banEnd", banEnd);
        f("banReason", banReason);
        f("lastRunRosterUpgradeVersion", lastRunRosterUpgradeVersion);
        f("purchasedBoosts", purchasedBoosts);
        f("dailyGachaLastReceivedTime", dailyGachaLastReceivedTime);
        f("weaponLimit", weaponLimit);
        f("wasResetFromTutorial", wasResetFromTutorial);
    }
};
