#pragma once

#include <set>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "store/StoreOrder.h"

/// Knows what a screen of the store can sell right now, and tells it when that changes: when offers come, run out or
/// are bought, when prices arrive, and when the player can afford more or less. It stands beside that screen.
class StoreShelves : public Component {
public:
    /// Raised at most once in a frame.
    Event<> changed;

    void OnCreate() override;
    void OnFrame() override;

    /// These leave out what costs money while its price is not known, and ask the platform's store for that price.
    /// The offers come by their priority, and the packages in the store's order.
    std::vector<OfferPtr> ListOffers();
    std::vector<StoreOrder> ListPackages();
    bool IsLoadingPrices() const { return pendingLoads > 0 || !wantedProducts.empty(); }

private:
    bool HasPrice(const StoreData& package);
    void LoadPrices(std::vector<std::string> productIds);
    void Watch(std::optional<DateTime> end);

    bool hasChanged = false;
    /// The earliest end of anything that has been listed.
    std::optional<DateTime> nextEnd;
    /// A product is asked for once, so one that the platform lacks is not asked for again and again.
    std::set<std::string> askedProducts;
    std::vector<std::string> wantedProducts;
    int pendingLoads = 0;
};
