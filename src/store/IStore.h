#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"
#include "profile/account/GRCashContract.h"

/// What the player lacks for an action. The store offers to make it out of diamonds.
struct UpsellJob {
    std::string currencyId;
    /// The whole price, not only what is missing of it.
    int amountCost = 0;
    /// A text key; empty for the usual title.
    std::string popupTitle = {};
    std::string adPlacement = "Home";
};

/// An offer that sells a superstar whom a level suggests.
struct TrialOffer {
    std::string offerId;
    /// The player has already played a level with him for free.
    bool isTrialUsed = false;
};

/// The running offer of a bank that every won level fills.
struct PiggyBankOffer {
    int FillRatePerLevel = 0;
    int CurrentFill = 0;
    int FullAmount = 0;
    int TimesHasBeenFull = 0;
    /// It is negative once the offer has expired.
    int secondsLeft = 0;
};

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

    /// `bought` is done once the player can pay. Without a store, the player is told what he lacks, and it fails.
    virtual void StartUpsell(const UpsellJob& job, Completion bought);

    /// The first offer in the store that holds the poster, or all the shards that make it.
    virtual std::optional<TrialOffer> FindOfferOfPoster(std::string_view /*posterId*/) const { return {}; }
    /// The player has played the free level of that offer.
    virtual void SetTryBeforeYouBuyUsedTime(std::string_view /*offerId*/) {}
    virtual void OpenOfferModal(std::string_view /*offerId*/) {}

    virtual std::optional<PiggyBankOffer> GetRunningBankOffer() const { return {}; }
    /// Reports a won level's share to the analytics, and counts and saves it if the bank is full with it.
    virtual void FillPiggyBank() {}

    virtual std::optional<CashContractTerms> FindCashContract(std::string_view /*contractId*/) const { return {}; }
    virtual void ClearCashContractOffers() {}
};
