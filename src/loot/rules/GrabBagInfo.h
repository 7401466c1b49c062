#pragma once

#include <vector>

#include "loot/tables/GrabBagData.h"

// What a bag can hold, by kind and range: odds are never shown.
namespace GrabBagInfo {

/// One item that the bag can yield.
struct PoolItemData {
    PoolItemType type = PoolItemType::Invalid;
    InventoryItem inventory;
    /// The rarity of a poster's superstar, and the amount of a currency.
    int val = 0;

    explicit PoolItemData(const GrabBagPoolData& row);
};

/// The items of one kind, from the least to the most valuable. Currencies and skins have a group for each of them, so
/// that only coins, diamonds and the posters of one class are put together.
struct PoolGroup {
    PoolItemType type = PoolItemType::Invalid;
    std::vector<PoolItemData> items = {};

    // A group that has no row among the mysteries is presented by its first item.
    std::string GetTitle() const;
    std::string GetDescription() const;
    std::string GetPicture() const;
    /// The amount or the range that the bag gives: "300–1,500 Coins". A poster's number is its rarity, and an outfit
    /// has no text.
    std::string GetRangeText() const;

private:
    const GrabBagMysteryData* FindMystery() const;
};

/// The groups of the bag's first `limitedPools` pools, or of all for -1, in the order in which the pools name them.
std::vector<PoolGroup> GeneratePool(const GrabBagData& bag, int limitedPools = -1);

}  // namespace GrabBagInfo
