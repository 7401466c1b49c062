#pragma once

#include <optional>
#include <string_view>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"
#include "profile/account/GRCashContract.h"

/// The store with its offers and cash contracts.
class IStore {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// A step of the load chain.
    virtual void LoadOffers(Completion loaded) { loaded.Done(); }
    virtual void UpdateOffersAndDisplays() {}
    /// The number of offers on that tab that are new to the player.
    virtual int GetStackCountForTab(std::string_view /*tab*/) const { return 0; }
    /// The server has sold that conversion package, through an offer unless `offerId` is empty.
    virtual void OnCurrencyConverted(std::string_view /*packageId*/, std::string_view /*transactionId*/,
                                     std::string_view /*offerId*/) {}

    virtual std::optional<CashContractTerms> FindCashContract(std::string_view /*contractId*/) const { return {}; }
    virtual void ClearCashContractOffers() {}
};
