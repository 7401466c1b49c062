#pragma once

#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

/// The store of the platform, which takes the money. A product that was paid for stays owned until it is consumed, so
/// a purchase survives the game's death. Each operation ends, and has filled its last parameter by then.
class PlatformStore : public Component {
public:
    struct Purchase {
        /// A `Receipt` as text, byte for byte as it was signed.
        std::string receipt;
        std::string signature;
    };

    struct ProductDetail {
        std::string productId;
        std::string title;
        std::string description;
        /// It may be blank.
        std::string formattedPrice;
        std::string currencyCode;
        int64_t priceMicros = 0;
    };

    struct Inventory {
        /// It is empty unless the query has failed.
        std::string error;
        std::vector<Purchase> owned;
        /// An unknown product is left out.
        std::vector<ProductDetail> details;
    };

    struct Payment {
        enum class Result { Paid, Canceled, Failed };

        Result result = Result::Failed;
        Purchase purchase = {};
        std::string error = {};
    };

    /// The name by which the server knows this store.
    virtual std::string_view GetStoreId() const = 0;
    virtual Routine QueryInventory(std::vector<std::string> productIds, Inventory* inventory) = 0;
    /// It always asks the player, also while the game's input is locked.
    virtual Routine PurchaseProduct(std::string productId, std::string developerPayload, Payment* payment) = 0;
    virtual Routine Consume(Purchase purchase) = 0;
};
