#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/Neighbour.h"
#include "core/time/DateTime.h"
#include "engine/base/Completion.h"
#include "profile/account/GRCashContract.h"

class QZServerOp;
class StoreData;

/// What a link to an offer needs to know of it.
struct OfferStatus {
    bool isActive = false;
    /// It is active and in stock, and the player meets its conditions.
    bool isFullyActive = false;
    /// A link to such an offer is active whenever the offer is.
    bool isMagnet = false;
    bool isPiggyBank = false;
    std::optional<DateTime> expires;
    int priority = 0;
};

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

/// An offer that sells a superstar whom a level suggests.
struct TrialOffer {
    std::string offerId;
    /// The player has already played a level with him for free.
    bool isTrialUsed = false;
};

/// An offer that sells a skin for money.
struct SkinOffer {
    std::string offerId;
    /// The price as the platform's store writes it.
    std::string priceText;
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

    // These keep the offers up to date.

    /// A step of the load chain.
    virtual void LoadOffers(Completion loaded) { loaded.Done(); }
    virtual void UpdateOffersAndDisplays() {}
    /// Returns a request that has not run.
    virtual std::shared_ptr<QZServerOp> GetSeasonStoreOffers() { return nullptr; }
    /// Has the store, if it is open, list the season's items anew after that time.
    virtual void RefreshSeasonItemsAfter(float /*seconds*/) {}

    // These look offers up.

    virtual std::optional<OfferStatus> FindOffer(std::string_view /*offerId*/) const { return {}; }
    /// The first offer in the store that holds the poster, or all the shards that make it.
    virtual std::optional<TrialOffer> FindOfferOfPoster(std::string_view /*posterId*/) const { return {}; }
    /// The first running offer that holds the skin and can be bought on this platform.
    virtual std::optional<SkinOffer> FindOfferOfSkin(std::string_view /*skinId*/) const { return {}; }
    /// The number of offers on that tab that are new to the player.
    virtual int GetStackCountForTab(std::string_view /*tab*/) const { return 0; }

    // These put an offer in front of the player.

    virtual void OpenOfferModal(std::string_view /*offerId*/) {}
    virtual void StartConfirmPurchaseOfferSequence(std::string_view /*offerId*/) {}
    virtual void StartGrabBagOfferSequence(std::string_view /*grabBagId*/) {}
    /// Tells the analytics that the offer was put in front of the player, at that place of that screen.
    virtual void TrackOfferLoaded(std::string_view /*offerId*/, std::string_view /*location*/, int /*index*/) {}
    /// The player has played the free level of that offer.
    virtual void SetTryBeforeYouBuyUsedTime(std::string_view /*offerId*/) {}

    // A player who lacks a currency can make it out of another.

    /// `bought` is done once the player can pay. Without a store, the player is told what he lacks, and it fails.
    virtual void StartUpsell(const UpsellJob& job, Completion bought);
    /// Asks whether the player wants that conversion package. `confirmed` is done for a yes.
    virtual void ShowConversionItemConfirmModal(const StoreData&, Completion confirmed) { confirmed.Fail(); }
    /// The server has sold that conversion package, through an offer unless `offerId` is empty.
    virtual void OnCurrencyConverted(std::string_view /*packageId*/, std::string_view /*transactionId*/,
                                     std::string_view /*offerId*/) {}

    // Won levels fill the piggy bank.

    virtual std::optional<PiggyBankOffer> GetRunningBankOffer() const { return {}; }
    /// Reports a won level's share to the analytics, and counts and saves it if the bank is full with it.
    virtual void FillPiggyBank() {}
    virtual void TrackPiggyBankAction(std::string_view /*action*/) {}

    // A cash contract pays out bags while it runs.

    /// Returns a request that has not run.
    virtual std::shared_ptr<QZServerOp> GetPlayerCashContracts() { return nullptr; }
    virtual std::optional<CashContractTerms> FindCashContract(std::string_view /*contractId*/) const { return {}; }
    /// The running contract's icon for the sidebar: that which calls the player, or that of its usual bag.
    virtual std::string GetContractIcon(bool /*isReady*/) const { return {}; }
    virtual void OpenContractBag() {}
    virtual void OpenContractBuyScreen(std::string_view /*offerId*/) {}
    virtual void CashContractTryAutoConsumeToken() {}
    virtual void ClearCashContractOffers() {}
};
