#pragma once

#include "store/tables/OffersData.h"

/// Chooses the offers for a player who is short of coins in the middle of an action.
namespace GoldUpsell {

/// Whether the offer brings coins. One that sells a wrestler or a skin never counts.
bool IsGoldOffer(const OffersData& offer);
/// The amount of the first of its goods that is coins, or 0.
int GoldOfferAmount(const OffersData& offer);
/// Those that bring enough: first the bundles and then the supplies, each from the smallest on. Without `showAll`, only
/// the two smallest bundles are among them.
std::vector<OfferPtr> SortGoldUpsell(std::vector<OfferPtr> offers, int required, bool showAll);

}  // namespace GoldUpsell
