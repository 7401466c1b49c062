/*
 * Prices pulls in an event's own currency or its alternate, and gives none where no valid price
 * exists.
 */
#include "loot/rules/PullPrice.h"

#include "loot/tables/GachaEventData.h"
#include "profile/tables/CurrencyData.h"

std::optional<PullPrice> PullPrice::OfPack(const GachaEventData& event, int pulls) {
    const CurrencyData* paid = event.Currency ? event.Currency->AlternateCurrency : nullptr;
    const auto& packs = event.GachaPullOptions;
    const auto pack = std::ranges::find(packs, pulls, &GachaEventData::PullOption::pulls);
    if (!paid || pulls < 1 || (pack == packs.end() && pulls != 1)) return std::nullopt;

    const float discount = pack == packs.end() ? 0 : pack->discount;
    // 10 pulls at cost 4 and an alternate cost of 5 make 200; a discount of 0.25 takes off 50 and
    // leaves 150. Fractions of the reduction are cut off, so 99 loses 24 and costs 75.
    const int64_t fullPrice = int64_t{pulls} * event.Cost * event.Currency->AlternateCurrencyCost;
    const int64_t price = fullPrice - static_cast<int64_t>(discount * static_cast<float>(fullPrice));
    // A pack that would cost nothing is not offered at all, rather than given away.
    if (price < 1) return std::nullopt;
    return PullPrice{.currency = paid,
                     .amount = price,
                     .discountPercent = static_cast<int>(discount * 100),
                     .guaranteedPulls = pulls == packs.back().pulls ? 1 : 0};
}

std::optional<PullPrice> PullPrice::OfClaim(const GachaEventData& event, int pulls) {
    if (!event.Currency || event.Cost < 1 || pulls < 1 || pulls > mostClaims) return std::nullopt;
    return PullPrice{.currency = event.Currency, .amount = int64_t{pulls} * event.Cost};
}

int PullPrice::CountClaims(const GachaEventData& event, int held) {
    // A cost below 1 is caught before the division. At cost 3, a player with 200 could pay for 66
    // pulls but gets 40.
    return event.Cost < 1 ? 0 : std::clamp(held / event.Cost, 0, mostClaims);
}
