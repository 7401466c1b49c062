#pragma once

#include <string>
#include <string_view>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"

class StoreData;

/// What the player lacks for an action. The store offers to make it out of diamonds.
struct UpsellJob {
    std::string currencyId;
    /// The whole price, not only what is missing of it.
    int amountCost = 0;
    /// A text key; empty for the usual title.
    std::string popupTitle = {};
    std::string adPlacement = "Home";

    static UpsellJob ForBooster(std::string currencyId) { return {std::move(currencyId), 1, "!!BOOST_UPSELL_TITLE"}; }
};

/// The store's screens.
class IStore {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Has the store, if it is open, list the season's items anew after that time.
    virtual void RefreshSeasonItemsAfter(float /*seconds*/) {}

    // These put an offer in front of the player.

    virtual void OpenOfferModal(std::string_view /*offerId*/) {}
    virtual void StartConfirmPurchaseOfferSequence(std::string_view /*offerId*/) {}
    virtual void StartGrabBagOfferSequence(std::string_view /*grabBagId*/) {}

    // A player who lacks a currency can make it out of another.

    /// `bought` is done once the player can pay. Without a store, the player is told what he lacks, and it fails.
    virtual void StartUpsell(const UpsellJob& job, Completion bought);
    /// Asks whether the player wants that conversion package. `confirmed` is done for a yes.
    virtual void ShowConversionItemConfirmModal(const StoreData&, Completion confirmed) { confirmed.Fail(); }

    // A cash contract pays out bags while it runs.

    /// The running contract's icon for the sidebar: that which calls the player, or that of its usual bag.
    virtual std::string GetContractIcon(bool /*isReady*/) const { return {}; }
    virtual void OpenContractBag() {}
    virtual void OpenContractBuyScreen(std::string_view /*offerId*/) {}
};
