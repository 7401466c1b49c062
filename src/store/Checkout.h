#pragma once

#include "engine/base/Completion.h"
#include "engine/routines/Routine.h"
#include "store/StoreOrder.h"

/// Pays for orders and presents what they bring. `StoreConfirmModals` asks the player first.
namespace Checkout {

/// Buys without a dialog of the game's. `bought` is done once the goods are in the inventory and have been presented.
void Buy(const StoreOrder& order, Completion bought = {}, const PurchaseOrigin& origin = {});

// A dialog takes the same two steps, and closes between them.

struct Sale {
    bool isPaid = false;
    /// What the server has granted for money or for an offer. A mere conversion needs no presentation.
    std::vector<RewardEntry> goods = {};
    std::string title = {};
};

/// Pays for the orders one after another, and stops at the first that fails. A player who lacks the price of the
/// conversions is offered what he lacks first.
Routine Pay(std::vector<StoreOrder> orders, PurchaseOrigin origin, Sale* sale);
/// Waits until the screens stand still, presents the goods, and then answers.
void Conclude(Sale sale, Completion bought);

}  // namespace Checkout
