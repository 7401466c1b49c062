#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "store/tables/OffersData.h"

class QZServerOp;

/// Asks the server for the offers and for the season store's own list, and keeps the segmentation informed of what
/// the player has seen and bought.
class OffersManager : public QelSingleton<OffersManager> {
public:
    /// With the gate season_store_v2, the season store's stock. The server sends it apart from the other offers.
    std::vector<OfferPtr> seasonOffers;
    /// Raised when `seasonOffers` has been replaced, or a stock in it has fallen.
    Event<> seasonOffersChanged;

    void OnFirstFrame() override;
    void OnProgramResumed() override;

    /// Fetches the offers without blocking input. `updated` fails before the player's data is loaded.
    static void UpdateOffers(Completion updated = {});
    static void UpdateOffersAndDisplays() { UpdateOffers(); }
    /// Both requests have not run. The second pays for a new stock.
    static std::shared_ptr<QZServerOp> GetSeasonStoreOffers();
    static std::shared_ptr<QZServerOp> RefreshSeasonStoreOffers();

private:
    Routine PushUserAttributes();
    static void Send_UserAttributes();
};
