/*
 * Lists the packs that have a price and puts the claim in front, unless nothing can be claimed and
 * there are packs to show.
 */
#include "loot/rules/PullOffers.h"

#include "loot/tables/GachaEventData.h"
#include "profile/tables/CurrencyData.h"

std::vector<PullOffer> PullOffer::List(const GachaEventData& event, int held) {
    if (!event.Currency) return {};
    std::vector<PullOffer> offers;
    for (const GachaEventData::PullOption& pack : event.GachaPullOptions) {
        if (const auto price = PullPrice::OfPack(event, pack.pulls)) offers.push_back({pack.pulls, *price});
    }
    const int claims = PullPrice::CountClaims(event, held);
    if (claims < 1 && !offers.empty()) return offers;

    // With nothing to claim, one pull is priced instead. If even that has no price, the amount
    // stays 0.
    const PullPrice price = PullPrice::OfClaim(event, std::max(claims, 1)).value_or(PullPrice{event.Currency});
    if (PullPrice::OfPack(event, event.GachaPullOptions.front().pulls)) offers.erase(offers.begin());
    offers.insert(offers.begin(), {claims, price, true});
    return offers;
}
