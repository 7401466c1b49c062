#pragma once

#include "store/purchase/PlatformStore.h"

/// Stands in for a platform's store on this machine. It sells the products of the store's table for no money at all,
/// and signs its receipts with the key of the local server. What is owned lies in the user's folder.
class LocalStore : public PlatformStore {
public:
    /// What has been paid for and not consumed.
    static std::vector<Purchase> ReadOwned();

    std::string_view GetStoreId() const override { return "gp"; }
    Routine QueryInventory(std::vector<std::string> productIds, Inventory* inventory) override;
    Routine PurchaseProduct(std::string productId, std::string developerPayload, Payment* payment) override;
    Routine Consume(Purchase purchase) override;
};
