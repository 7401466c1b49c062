#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Completion.h"
#include "engine/base/Hold.h"
#include "store/StoreEvents.h"
#include "store/purchase/QelIAPManager.h"

/// The game's way to purchases for money. It keeps the products, lets one purchase run at a time, tells the player
/// when one fails, and sends what is still pending again. The goods come with the server's reply, never from here.
class GRIAPManager : public QelSingleton<GRIAPManager> {
public:
    /// Raised with the error, or with an empty text.
    Event<std::string> onReceivedProductData;
    /// Raised when goods have been awarded: with true for the purchase just made, and false for one that was pending.
    Event<bool> onCurrencyRewarded;
    /// Raised when a purchase that was started has ended, after `onCurrencyRewarded`.
    Event<TransactionResultType> onPurchaseRequestComplete;
    /// Raised after pending purchases were sent again, with whether all of them were awarded.
    Event<bool> onIncompletePurchasesCompleteCallback;

    void OnCreate() override;

    /// They are sorted by their price. A pointer lasts until the next load.
    const std::vector<QelIAPProduct>& getProductList() const { return products; }
    const QelIAPProduct* getProduct(std::string_view productId) const;
    /// The price of a package for money in the player's language; it is empty while the product is not loaded.
    std::string GetPriceText(const StoreData& package) const;
    /// Loads these products, or without any those of the currency store and of all offers, and then sends what is
    /// pending. It waits for its turn, and `loaded` fails if the store does.
    void GetAllProductData(std::vector<std::string> productIds = {}, Completion loaded = {});
    /// `found` is done once `getProduct` has it, and fails if the store has no such product.
    void GetProductInfoWithCallback(std::string productId, Completion found);

    /// Returns whether the store was asked. `awarded` is done once the goods are in the inventory, and fails otherwise;
    /// the player has been told why, if he needs to be. `proposal` says for the analytics where he was asked.
    bool PurchaseProduct(std::string productId, std::string packageId, std::string offerId, Completion awarded = {},
                         ProposalContext proposal = {});
    bool isPurchasing() const { return purchasing.IsActive(); }
    /// Whether the store or the server is at work for it.
    bool IsBusy() const { return isWorking; }

private:
    Routine TakeTurn(Hold* turn);
    Routine LoadProducts(std::vector<std::string> productIds, Completion loaded);
    Routine Purchase(PendingPurchase order, Completion awarded, ProposalContext proposal);
    /// It tries each once, so one that is never awarded holds up no other. Only a failure changes `outcome`.
    Routine ResendPending(TransactionResultType* outcome);
    Routine ResendForBuyer(Completion awarded);
    bool IsTooSoon() const;

    Ref<QelIAPManager> layer;
    std::vector<QelIAPProduct> products;
    RoutineHandle purchasing;
    bool isWorking = false;
    /// The real time and the frame at which the last purchase has ended.
    std::optional<double> purchaseEndTime;
    uint64_t purchaseEndFrameCount = 0;
};
