#pragma once

#include <string>
#include <string_view>

#include "engine/base/EnumNames.h"

class BoostData;
class ConsumableData;
class CurrencyData;
class DataManagerCore;
class PosterData;
class SkinData;
class WeaponData;
enum class CurrencyCategoryEnum;

enum class InventoryItemType { Empty, Poster, Currency, XP, LootGem, Skin, Weapon, Consumable, Boost, None };
ENUM_NAMES(InventoryItemType, Empty, Poster, Currency, XP, LootGem, Skin, Weapon, Consumable, Boost, None);

/// Whether a rewarded poster brings a new superstar or is a duplicate. The server sends the number.
enum class PosterUsageType { New, Dupe, None };

/// One item of any kind, as a small value that points at its row. Only the row of its `ItemType` is set.
class InventoryItem {
public:
    InventoryItemType ItemType = InventoryItemType::Empty;
    const PosterData* Poster = nullptr;
    const CurrencyData* Currency = nullptr;
    const SkinData* Skin = nullptr;
    const WeaponData* Weapon = nullptr;
    const ConsumableData* Consumable = nullptr;
    const BoostData* Boost = nullptr;
    /// A poster's rarity; -1 for a currency.
    int Rarity = 0;
    PosterUsageType PosterUsage = PosterUsageType::New;
    /// How many the player holds after the reward that brought this item.
    int Balance = 0;
    bool FirstTimeCollected = false;

    InventoryItem() = default;
    /// The first of poster, currency, skin, weapon and boost that has the id; `Empty` when none has.
    explicit InventoryItem(std::string_view id);
    // A null row gives an `Empty` item.
    explicit InventoryItem(const PosterData* poster);
    explicit InventoryItem(const CurrencyData* currency);
    explicit InventoryItem(const SkinData* skin);
    explicit InventoryItem(const WeaponData* weapon);
    explicit InventoryItem(const ConsumableData* consumable);
    explicit InventoryItem(const BoostData* boost);

    /// Like the constructor, but a reward may also be a consumable, which is asked before the boosts.
    static InventoryItem FromRewardId(std::string_view id);

    bool IsEmpty() const { return ItemType == InventoryItemType::Empty; }
    // An `Empty` item gives empty texts. Name and description are in the current language.
    std::string GetItemID() const;
    std::string GetItemName() const;
    /// The name that goes with an amount. Only a currency has one of its own for a single unit.
    std::string GetItemName(int amount) const;
    std::string GetItemDescription() const;
    std::string GetIconPath() const;

    bool IsCurrencyCategory(CurrencyCategoryEnum category) const;
    /// True for the same object and for two items of one poster, but not for two of one currency.
    bool Equals(const InventoryItem& other) const { return this == &other || (Poster && Poster == other.Poster); }
};

/// For the constructor of a table whose rows hold an `InventoryItem`: makes every table of items its dependency.
/// A table whose rows hold a `RewardEntry` calls `AddRewardTables` instead.
void AddItemTables(DataManagerCore& table);
