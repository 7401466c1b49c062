#pragma once

#include <string>
#include <vector>

#include "net/protocol/RosterRecords.h"

// Equipping, dropping and improving weapons, which are named by their unique ids. Each reply lists the wrestlers
// whose weapon has changed.

struct WeaponEquippedMessage {
    static constexpr MessageType type = "12101";
    JsonArray wrestlers;

    void Describe(WireFields& f) { f("wrestlers", wrestlers); }
};

/// The weapon replaces the wrestler's own, and whoever has carried it loses it.
struct EquipWeaponRequest {
    static constexpr std::string_view path = "weapons/equip/";
    using Reply = WeaponEquippedMessage;
    std::string wrestlerId;
    std::string weaponId;

    void Describe(WireFields& f) {
        f("character_id", wrestlerId);
        f("weapon_uid", weaponId);
    }
};

struct WeaponDroppedMessage : WeaponEquippedMessage {
    static constexpr MessageType type = "12102";
};

struct DropWeaponRequest {
    static constexpr std::string_view path = "weapons/drop/";
    using Reply = WeaponDroppedMessage;
    std::string weaponId;

    void Describe(WireFields& f) { f("weapon_uid", weaponId); }
};

struct WeaponUpgradedMessage {
    static constexpr MessageType type = "12103";
    JsonObject weapon;
    JsonArray wrestlers;

    void Describe(WireFields& f) {
        f("weapon", weapon);
        f("wrestlers", wrestlers);
    }
};

/// Turns the consumed weapons into experience, for a price in coins.
struct UpgradeWeaponRequest {
    static constexpr std::string_view path = "weapons/upgrade/";
    using Reply = WeaponUpgradedMessage;
    std::string weaponId;
    std::vector<std::string> consumedIds;

    void Describe(WireFields& f) {
        f("weapon_uid", weaponId);
        f.JsonText("consumed_weapon_uids", consumedIds);
    }
};

/// Buys the next size of the weapon cache.
struct IncreaseWeaponLimitRequest {
    static constexpr std::string_view path = "weapons/increase_limit/";
    using Reply = WeaponLimitMessage;
};
