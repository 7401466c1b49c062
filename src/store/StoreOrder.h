#pragma once

#include "engine/scene/SceneObject.h"
#include "store/StoreEvents.h"
#include "store/tables/OffersData.h"

class PricePlate;

/// Where the player was asked to buy something.
struct PurchaseOrigin {
    ProposalContext context = {ProposalLocationType::store, "store"};
    /// The index of the tile that he has tapped, or -1.
    int order = -1;
    /// What he gains flies from here to its counter.
    Ref<SceneObject> tile = {};
};

/// One thing to buy: an offer, a package, or some amount at a conversion package's rate. Tiles, dialogs and the
/// checkout all take its price from here.
struct StoreOrder {
    /// It is null only for an offer whose package the table lacks.
    const StoreData* package = nullptr;
    /// How much of the package's currency is wanted.
    int amount = 0;
    OfferPtr offer = {};

    static StoreOrder Of(const StoreData& package);
    static StoreOrder Of(OfferPtr offer);

    bool IsForMoney() const;
    /// The price of a conversion, in the package's `CurrencyConvertFrom`.
    int GetCost() const;
    std::vector<RewardEntry> GetGoods() const;
    /// The offer's name, or the package's if it has none.
    std::string GetName() const;
    /// The path of the picture that advertises it.
    std::string GetPicture() const;
    /// Says how often it can still be bought. It is empty unless that is to be shown.
    std::string DescribeStock() const;
    /// What it would cost without the discount, as a price text. It is empty unless that is to be shown.
    std::string GetOriginalPriceText() const;

    /// Writes the price and colours the plate. A price in money reads "Buy" until its product is loaded.
    void ShowPrice(PricePlate& plate) const;
    void TrackProposal(ProposalActionType action, const PurchaseOrigin& origin) const;
};
