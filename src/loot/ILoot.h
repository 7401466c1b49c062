#pragma once

#include <memory>
#include <vector>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"

class GrabBagData;
class RewardEntry;
class WrestlerItem;

/// The gacha and the grab bags.
class ILoot {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual bool IsGachaResultOpen() const { return false; }
    /// Tells the gacha's result screen, if it is open, that this superstar has just been activated or promoted.
    virtual void ReservePresentation(std::shared_ptr<WrestlerItem>) {}

    // A grab bag is bought, or earned with a video.

    /// Asks the server which bags are on sale for a currency.
    virtual void RequestPurchasableBags(Completion received) { received.Done(); }
    /// The bags that the server offers now.
    virtual std::vector<const GrabBagData*> GetCurrentGrabBagsLocal() const { return {}; }
    /// Opens the popup in which that bag is bought.
    virtual void OfferGrabBag(const GrabBagData&) {}
    virtual void ShowRewardedVideoGrabBag(std::string_view /*bagToken*/, std::string_view /*adPlacement*/) {}

    // Levels and fights hand their prizes over with these.

    /// Presents what the chests of a level have given, in the box of that gacha event.
    virtual void ShowOpenedChest(std::string_view /*gachaEventId*/, const std::vector<RewardEntry>&,
                                 Completion closed) {
        closed.Done();
    }
};
