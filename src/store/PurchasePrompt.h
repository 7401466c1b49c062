#pragma once

#include "store/StoreEvents.h"
#include "ui/framework/popups/PopupData.h"

/// Asks whether diamonds may be spent: "Heal the whole team for 20 diamonds?" A player who has too few is offered the
/// missing ones instead. For other currencies, and where the button that was tapped shows the price, an `UpsellJob` is
/// enough.
struct PurchasePrompt {
    std::string title;
    /// "<val1>" stands for the price.
    std::string question;
    int cost = 0;
    /// Ends the sentence "You need 20 more diamonds to ...".
    std::string actionText;
    ProposalContext analytics = {ProposalLocationType::store, "continue"};

    /// `agreed` runs once the player has agreed, or has bought what was missing.
    void Show(PopupButtonCallback agreed) const;
};
