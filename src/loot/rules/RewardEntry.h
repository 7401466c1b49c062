#pragma once

#include <memory>
#include <optional>

#include "profile/rules/InventoryItem.h"

class LoadableData;

/// How a reward was obtained. The server sends the name.
enum class ObtainMethodType { Unknown, LevelReward, SpawnedItem, AdReward };
ENUM_NAMES(ObtainMethodType, Unknown, LevelReward, SpawnedItem, AdReward);

/// What the server says about a reward beside its item and amount.
struct RewardOrigin {
    PosterUsageType posterUsage = PosterUsageType::None;
    int balance = 0;
    ObtainMethodType obtainMethod = ObtainMethodType::Unknown;
};

/// What a screen shows in place of a reward's own name, icon and amount.
struct RewardOverrides {
    std::string name = {};
    std::string icon = {};
    /// Negative for none.
    int count = -1;
};

/// The one reward record: an item with an amount, from a server reply, a table, a mail or a store offer.
/// An id that is neither an item nor a gacha pool makes a constructor throw `std::invalid_argument`.
class RewardEntry {
public:
    /// `Empty` when the id named a gacha pool.
    InventoryItem ItemRewarded;
    int Amount = 0;
    /// Its share in a weighted table; 0 elsewhere.
    int Weight = 0;
    int Priority = 0;
    /// Set by an owner who has a picture of its own for the entry.
    std::string IconPath;
    std::string nameOverride;
    std::string iconOverride;
    int countOverride = -1;
    /// The text that the entry was made of, if it was.
    std::string rewardAsString;
    /// What a duplicate was turned into.
    std::shared_ptr<const RewardEntry> ConvertedToItem;
    ObtainMethodType ObtainMethod = ObtainMethodType::Unknown;

    RewardEntry() = default;
    RewardEntry(std::string_view itemId, int amount, RewardOrigin origin = {});
    /// From "HardCurrency:5". An id alone is one unit; an amount that is no number is 0.
    explicit RewardEntry(std::string_view reward, RewardOverrides overrides = {});
    RewardEntry(InventoryItem item, int amount);

    // Like the constructors, but an unknown id gives none: the server may know items that these tables do not.
    static std::optional<RewardEntry> TryMake(std::string_view itemId, int amount, RewardOrigin origin = {});
    static std::optional<RewardEntry> TryMake(std::string_view reward, RewardOverrides overrides = {});

    /// What the player keeps of it: for a duplicate, what that was turned into.
    const RewardEntry& GetKept() const { return ConvertedToItem ? *ConvertedToItem : *this; }
    bool HasItem() const { return !ItemRewarded.IsEmpty(); }
    std::string GetItemID() const { return ItemRewarded.GetItemID(); }
    /// The item's own name, whatever the override and the amount.
    std::string DisplayName() const { return ItemRewarded.GetItemName(); }
    /// What a screen writes beside the amount: the override, or else the item's name for that amount.
    std::string GetItemName() const {
        return nameOverride.empty() ? ItemRewarded.GetItemName(GetItemCount()) : nameOverride;
    }
    /// The override, or else the item's own. `BattleIconPreloader` knows a reward by this path.
    std::string GetIconPath() const { return iconOverride.empty() ? ItemRewarded.GetIconPath() : iconOverride; }
    int GetItemCount() const { return countOverride >= 0 ? countOverride : Amount; }

    bool IsCurrencyType(CurrencyCategoryEnum category) const { return ItemRewarded.IsCurrencyCategory(category); }
    bool IsCharacterShard() const;
    /// The worth of one unit in hard currency; 0 for what is no currency.
    float GetHCValue() const;
};

// For a row that names a reward: an unknown id is reported against the row and gives none. An empty one just gives
// none.
std::optional<RewardEntry> CreateRewardEntry(const LoadableData& row, std::string_view reward,
                                             RewardOverrides overrides = {});
std::optional<RewardEntry> CreateRewardEntry(const LoadableData& row, std::string_view itemId, int amount, int weight);

/// For the constructor of a table whose rows hold rewards: makes the item tables and the gacha pools its dependencies.
void AddRewardTables(DataManagerCore& table);
