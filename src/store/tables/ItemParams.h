#pragma once

#include "battle/level/rules/BuyMoveBonusEntry.h"
#include "loot/rules/RewardEntry.h"
#include "profile/rules/ItemDataStrings.h"

class StoreData;

// The tuning values that name items and store packages. `MiscParams` loads before any item and knows none, so these
// read its rows when they are asked.
namespace ItemParams {

/// One purchase of extra moves.
struct BuyMoveOffer {
    /// None when the table has no price.
    std::optional<RewardEntry> cost;
    BuyMoveBonusEntry bonusItems;
};

/// The price of ending the cool-down of a PVP replay.
ItemDataStrings PVP_ReplayCost();
ItemDataStrings AdvertVideoReward();
/// The price of opening a star reward after a match. Only the second and third, at 1 and 2, have one.
std::optional<ItemDataStrings> LootOpenCost(int position);

/// The price of each tier; `MiscParams::BuyMoveCounts` says from which purchase a tier applies.
std::vector<RewardEntry> BuyMoveCosts();
/// For each of the first ten purchases, the sum of the bonuses up to it.
std::vector<BuyMoveBonusEntry> BuyMoveDropItemsCumulative();
/// The number of the last purchase that adds a bonus, from 1.
int HighestBuyMoveDropItemFound();
/// What the next purchase costs and brings, after `purchaseCount` earlier ones in this battle.
BuyMoveOffer GetBuyMoveCost(int purchaseCount);

/// The package that sells a currency of which `amount` is lacking, or none.
const StoreData* GetUpsellForCurrency(const std::string& currencyId, int amount);

}  // namespace ItemParams
