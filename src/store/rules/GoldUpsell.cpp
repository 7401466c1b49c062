#include "store/rules/GoldUpsell.h"

#include "profile/tables/CurrencyData.h"

namespace {

using enum OfferTypeEnum;

constexpr size_t bundlesAtFirst = 2;

}  // namespace

bool GoldUpsell::IsGoldOffer(const OffersData& offer) {
    return offer.OfferType != Character && offer.OfferType != Skins && GoldOfferAmount(offer) > 0;
}

int GoldUpsell::GoldOfferAmount(const OffersData& offer) {
    for (const RewardEntry& item : offer.GetGoods()) {
        if (item.GetItemID() == CurrencyIds::SoftCurrency) return item.Amount;
    }
    return 0;
}

std::vector<OfferPtr> GoldUpsell::SortGoldUpsell(std::vector<OfferPtr> offers, int required, bool showAll) {
    std::erase_if(offers,
                  [=](const OfferPtr& offer) { return !IsGoldOffer(*offer) || GoldOfferAmount(*offer) < required; });
    std::ranges::stable_sort(offers, {}, [](const OfferPtr& offer) { return GoldOfferAmount(*offer); });

    std::vector<OfferPtr> chosen;
    for (const OfferPtr& offer : offers) {
        if (offer->OfferType == Bundles && (showAll || chosen.size() < bundlesAtFirst)) chosen.push_back(offer);
    }
    for (const OfferPtr& offer : offers) {
        if (offer->OfferType == Support || offer->OfferType == PiggyBank) chosen.push_back(offer);
    }
    return chosen;
}
