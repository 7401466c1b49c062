#pragma once

#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"
#include "loot/evolution/ActivatePromote.h"

class GrabBagData;
class RewardEntry;

/// The gacha, the grab bags, and the presentations of what the player has won.
class ILoot {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// The bags that the server offers now.
    virtual std::vector<const GrabBagData*> GetCurrentGrabBagsLocal() const { return {}; }
    /// Opens the popup in which that bag is bought.
    virtual void OfferGrabBag(const GrabBagData&) {}
    /// Leads to that loot machine's own screen, once its details have been fetched.
    virtual void ShowGachaDetails(std::string_view /*eventId*/) {}

    /// Offers the player, when the turn comes, to activate or promote that superstar.
    virtual void CreateActivatePromoteNotice(ActivatePromoteMode, std::string_view /*wrestlerId*/) {}
    virtual void QueueActivatePresentation(std::string_view /*groupId*/) {}

    /// Whether the server's details of that event are at hand, and the request for those of all events.
    virtual bool HasGachaDetails(std::string_view /*eventId*/) const { return false; }
    virtual void GetGachaDetails(Completion received) { received.Done(); }
    virtual bool IsGachaDetailOpen(std::string_view /*eventId*/) const { return false; }
    virtual bool IsGachaResultOpen() const { return false; }
    /// Hides the figure of the gacha's detail screen, if that is on top.
    virtual void HideGachaPreview() {}
    virtual void ShowRewardedVideoGrabBag(std::string_view /*bagToken*/, std::string_view /*adPlacement*/) {}

    /// Presents what the chests of a level have given, in the box of that gacha event.
    virtual void ShowOpenedChest(std::string_view /*gachaEventId*/, const std::vector<RewardEntry>&,
                                 Completion closed) {
        closed.Done();
    }
};
