#pragma once

#include "engine/base/Completion.h"
#include "store/StoreOrder.h"

/// The dialogs that ask before something is bought, and then buy it. `bought` is done once the goods are in the
/// inventory, the dialog has left and the goods have been presented. It fails if the player declines, or if that
/// dialog is open already. A payment that fails leaves the dialog open for another try.
namespace StoreConfirmModals {

/// Opens the dialog that suits the order: that of an offer or a pack, of a conversion, of shards, or of a contract.
void Show(const StoreOrder& order, Completion bought = {}, const PurchaseOrigin& origin = {});
/// The same for an offer by its id. It returns false, and opens nothing, for one that the player does not have.
bool OpenOfferModal(std::string_view offerId, Completion bought = {}, const PurchaseOrigin& origin = {});
/// The same for one whole conversion package.
void ShowConversionItemConfirmModal(const StoreData& package, Completion bought = {});

/// What the conversion dialog offers.
struct Conversions {
    /// They are all paid in one currency. Without any, the dialog shows the player's hearts and the ways to more.
    std::vector<StoreOrder> orders;
    /// A text key. It is the title only for hearts; any other currency is the title itself.
    std::string title = {};
    /// A video of this placement is offered too, if it pays what is wanted. `bought` is then done when it has paid.
    std::string adPlacement = "Home";
    /// What an action lacks, before it is rounded up to whole packs. For coins, the store's offers that bring so many
    /// are shown as another way.
    int missing = 0;
};
void ShowConvertConfirmModal(Conversions conversions, Completion bought = {}, const PurchaseOrigin& origin = {});

/// Shows how far the player's running contract has got.
void ShowActiveContract();

}  // namespace StoreConfirmModals
