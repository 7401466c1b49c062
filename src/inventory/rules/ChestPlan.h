#pragma once

#include <span>

#include "core/json/Json.h"
#include "loot/rules/GrabBag.h"

/// The boxes in which rewards are presented, from the plainest to the most precious.
enum class ChestLook { Common, Wood, Iron, Rare, Bronze, Silver, Premium, Gold, Valentine, Holiday, Level, Star };

/// What one chest shows when it opens.
struct ChestPlan {
    ChestLook look = ChestLook::Common;
    /// A text or its key.
    std::string title = {};
    std::vector<RewardEntry> rewards = {};

    static ChestPlan ForBag(const GrabBagReassembled& bag);

    /// A bag without a box of its own comes in the common one.
    static ChestLook GetLook(std::string_view bagId);
    /// Returns the most precious box that one of these rewards names, by its own name or as the token of a bag.
    static ChestLook GetChestArtType(std::span<const RewardEntry> rewardList);
    /// Reads the contents of the star or the level chest: a number, and then texts such as "SoftCurrency:100". An item
    /// that the tables lack is left out.
    static std::vector<RewardEntry> ParseServerList(const JsonArray& contents);
};
