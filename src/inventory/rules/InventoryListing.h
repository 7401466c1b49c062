#pragma once

#include <map>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/EnumNames.h"
#include "loot/rules/GrabBag.h"

class CurrencyData;

/// The categories of the inventory screen, in the order in which it offers them.
enum class InventoryType { Loot, Gear, Firmware, ResearchTokens, Shards, Stratagems };
ENUM_NAMES(InventoryType, Loot, Gear, Firmware, ResearchTokens, Shards, Stratagems);

enum class InventorySort { Amount, Alphabetical };

/// One tile of the inventory: a currency and how much of it the player holds.
struct InventoryEntry {
    const CurrencyData* currency = nullptr;
    int amount = 0;
    /// The bag that this token opens.
    std::optional<GrabBag> bag = {};
};

/// What a player's inventory lists, and in which order.
namespace InventoryListing {

using Amounts = std::map<std::string, int, std::less<>>;

struct Player {
    const Amounts& amounts;
    /// The bags that tokens open now, by the token's id. A token without one is not listed.
    const std::map<std::string, std::vector<GrabBag>, std::less<>>& tokenBags;
    bool isInFaction = false;
};

/// The entries in the order of the tables.
std::vector<InventoryEntry> List(InventoryType type, const Player& player);

/// The first is the category's usual one.
std::span<const InventorySort> GetSorts(InventoryType type);
/// Whether the category's list usually begins with the lowest.
bool IsUsuallyAscending(InventoryType type);
/// Equal amounts stand in reverse dictionary order, in both directions.
void Sort(std::vector<InventoryEntry>& entries, InventorySort sort, bool isAscending);

}  // namespace InventoryListing
