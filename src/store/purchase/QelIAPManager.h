#pragma once

#include "core/util/NamedEnum.h"
#include "engine/base/Event.h"
#include "store/purchase/PendingPurchases.h"
#include "store/purchase/QelIAPProduct.h"

// After `Retry` and `CommsError` the purchase is paid and still pending: its goods come later.
NAMED_ENUM(TransactionResultType, Canceled, Failure, Succeeded, Retry, InvalidReceipt, CommsError);

/// How a purchase, or one more try to have it awarded, has ended.
struct PurchaseResult {
    TransactionResultType type = TransactionResultType::Failure;
    PendingPurchase purchase;
    std::string failReason = {};
    /// The server has granted the goods in this very reply, and not in an earlier one that was lost.
    bool isFreshAward = false;
    /// It is false when the server reports the payment to the analytics itself.
    bool paymentAnalytics = true;
};

/// Carries a payment from the platform's store to the server so that none is lost and none awarded twice. The order
/// is: paid, pending on the disk, consumed, answered, and only then forgotten. `GRIAPManager` runs one of these
/// routines at a time; see docs/store.md.
class QelIAPManager : public Component {
public:
    struct ProductList {
        std::vector<QelIAPProduct> products;
        /// It is empty unless the store has failed.
        std::string error;
    };

    Ref<PlatformStore> store;
    /// Raised when the store has reported a payment, before the server has seen it.
    Event<const PendingPurchase&> paid;

    /// It also finds what was paid for while the game died, and makes that pending.
    Routine GetProductData(std::vector<std::string> productIds, ProductList* list);
    /// `result->purchase` says what to buy.
    Routine PurchaseProduct(PurchaseResult* result);
    /// Sends `result->purchase`, which is pending, to the server again.
    Routine ProcessIncompletePurchase(PurchaseResult* result) { return VerifyAndAwardPurchase(result, false); }

private:
    Routine Recover(PlatformStore::Purchase owned);
    Routine VerifyAndAwardPurchase(PurchaseResult* result, bool isCurrent);
};
