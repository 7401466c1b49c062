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

    const PullOffer claim{claims, PullPrice::OfClaim(event, claims).value_or(PullPrice{event.Currency}), true};
    if (offers.empty()) return {claim};
    offers.front() = claim;
    return offers;
}
