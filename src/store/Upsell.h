#pragma once

#include <vector>

#include "engine/base/Completion.h"
#include "store/StoreEvents.h"

/// What an action costs. A player who lacks some of it is offered the missing amount: diamonds for money, and other
/// currencies for diamonds.
///
///     UpsellJob{CurrencyIds::SoftCurrency, cost}.Start(Completion(this, ...));
struct UpsellJob {
    struct Cost {
        std::string currencyId;
        int amount = 0;
    };

    std::string currencyId;
    /// The whole price, not only what is missing of it.
    int amountCost = 0;
    /// A text key; empty for the usual title.
    std::string popupTitle = {};
    std::string adPlacement = "Home";
    /// What the action costs in other currencies.
    std::vector<Cost> furtherCosts = {};
    /// A text or its key that ends the sentence "You need 20 more diamonds to ...".
    std::string actionText = "!!CURRENCY_CASH_CONTINUE";
    ProposalContext analytics = {ProposalLocationType::store, "continue"};

    static UpsellJob ForBooster(std::string currencyId) { return {std::move(currencyId), 1}; }
    static UpsellJob ForHeart() { return {"HealthPack", 1, "!!HEART_UPSELL_TITLE", "DesperateBuy"}; }

    /// `bought` is done once the player holds all of the price and the dialogs have left, which may be at once. It
    /// fails when he declines, and when the store does not sell what he lacks; he is told so.
    void Start(Completion bought) const;
};

/// The offers of a missing amount for money. In each, `bought` is done once that amount has been bought and the
/// dialog has left, and fails otherwise.
namespace Upsell {

/// Whether an `UpsellJob` can offer what the player lacks of that price.
bool IsSold(const UpsellJob::Cost& cost);
/// Chooses among those below by the currency. For one that money does not buy, it says where that is earned.
void OfferForMoney(const std::string& currencyId, int missing, std::string actionText, Completion bought,
                   const ProposalContext& context);
/// Offers the smallest pack of diamonds that is enough.
void ShowCashPackOffer(int missing, std::string actionText, Completion bought, const ProposalContext& context);
/// Offers the smallest running offer whose package brings enough of that currency.
void ShowCurrencyOffer(const std::string& currencyId, int missing, Completion bought, const ProposalContext& context);
/// Opens the store's list of the offers that hold enough coins.
void ShowGoldUpsell(int missing, Completion bought, const ProposalContext& context);

}  // namespace Upsell
