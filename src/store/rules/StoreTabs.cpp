#include "store/rules/StoreTabs.h"

#include "store/tables/OffersData.h"

StoreTabType GetOfferTabType(OfferTypeEnum type) {
    switch (type) {
        using enum OfferTypeEnum;
    case Character:
    case Skins:
    case SeasonStore: return StoreTabType::Friends;
    case Standard:
    case CashContract:
    case HardCurrency:
    case StepUp:
    case Bundles: return StoreTabType::Bundles;
    case Support:
    case PiggyBank: return StoreTabType::Support;
    default: return StoreTabType::None;
    }
}

bool IsOnShelf(const OffersData& offer) {
    if (!offer.ShowInStore) return false;
    if (offer.OfferType == OfferTypeEnum::PiggyBank) return offer.IsOfferFull();
    return offer.OfferType != OfferTypeEnum::HardCurrency || offer.featured;
}
