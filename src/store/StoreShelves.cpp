#include "store/StoreShelves.h"

#include "core/time/ServerClock.h"
#include "engine/scene/ComponentClass.h"
#include "profile/inventory/GRResourceData.h"
#include "store/contracts/CashContracts.h"
#include "store/offers/OffersDataManager.h"
#include "store/purchase/GRIAPManager.h"
#include "store/tables/StoreData.h"

COMPONENT(StoreShelves);

// Loading the products also delivers what was paid for earlier, so it is done even if all prices are known.
void StoreShelves::OnCreate() {
    const auto markChanged = [this] { hasChanged = true; };
    OffersDataManager::Instance()->offersChanged.Connect(this, markChanged);
    CashContracts::Changed().Connect(this, markChanged);
    GRResourceData::Current().onProcessInventoryUpdate.Connect(this, [this](bool) { hasChanged = true; });
    LoadPrices({});
}

void StoreShelves::OnFrame() {
    if (!wantedProducts.empty()) LoadPrices(std::exchange(wantedProducts, {}));
    if (nextEnd && QZUtils::ServerTimeUtc() > *nextEnd) {
        nextEnd.reset();
        hasChanged = true;
    }
    if (std::exchange(hasChanged, false)) changed.Raise();
}

std::vector<OfferPtr> StoreShelves::ListOffers() {
    OffersDataManager::Instance()->CheckOffers();
    std::vector<OfferPtr> offers = OffersDataManager::Instance()->GetActiveOffers();
    std::erase_if(offers,
                  [this](const OfferPtr& offer) { return !IsOnShelf(*offer) || !HasPrice(*offer->GetPackage()); });
    for (const OfferPtr& offer : offers) Watch(offer->GetExpirationTime());
    return offers;
}

std::vector<StoreOrder> StoreShelves::ListPackages() {
    std::vector<StoreOrder> packages;
    for (const StoreData* package :
         StoreDataManager::Instance().GetActiveDataForCurrencyStore(QZUtils::ServerTimeUtc())) {
        if (!HasPrice(*package)) continue;
        packages.push_back(StoreOrder::Of(*package));
        Watch(package->EndDate());
    }
    return packages;
}

bool StoreShelves::HasPrice(const StoreData& package) {
    const std::string& productId = package.ProductID_Google;
    if (package.CurrencyConvertFrom != StoreData::realMoney || GRIAPManager::Instance()->getProduct(productId))
        return true;
    if (pendingLoads == 0 && askedProducts.insert(productId).second) wantedProducts.push_back(productId);
    return false;
}

void StoreShelves::LoadPrices(std::vector<std::string> productIds) {
    ++pendingLoads;
    GRIAPManager::Instance()->GetAllProductData(std::move(productIds), Completion(this, [this](Outcome) {
                                                    --pendingLoads;
                                                    hasChanged = true;
                                                }));
}

void StoreShelves::Watch(std::optional<DateTime> end) {
    if (end && *end >= QZUtils::ServerTimeUtc()) nextEnd = std::min(nextEnd.value_or(*end), *end);
}
