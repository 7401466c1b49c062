#pragma once

#include <string>
#include <vector>

#include "core/json/Json.h"
#include "engine/base/EnumNames.h"

/// What an action has given the player and taken away, item by item. It travels as
/// {category: {item id: total, or [total, change, weapon records...]}}.
struct InventoryUpdate {
    /// The items of `None` are `rankXP` and `factionXP`.
    enum class Category { Currency, Poster, Skins, Weapons, None, Unknown };

    static constexpr char rankXP[] = "RankXP";
    static constexpr char factionXP[] = "FactionXP";

    struct Item {
        Category category = Category::Unknown;
        std::string id;
        int total = 0;
        /// It is 0 for a total that is no reward, such as one that has grown back.
        int change = 0;
        /// The records of the weapons that were gained.
        std::vector<JsonObject> weapons = {};
    };

    std::vector<Item> items;

    /// An item that cannot be read is logged and left out.
    static InventoryUpdate FromJson(const JsonObject& json);
    JsonObject ToJson() const;

    /// Sets the item's total and adds to its change.
    Item& Note(Category category, std::string_view id, int total, int change);
};

ENUM_NAMES(InventoryUpdate::Category, Currency, Poster, Skins, Weapons, None, Unknown);
