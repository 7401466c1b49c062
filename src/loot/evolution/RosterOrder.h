#pragma once

#include <optional>
#include <vector>

#include "engine/base/Completion.h"
#include "loot/evolution/ActivatePromote.h"
#include "loot/rules/RewardEntry.h"

class WrestlerData;

/// The wish to activate or promote one superstar: what it costs, what the player lacks for it, and its request.
struct RosterOrder {
    ActivatePromoteMode mode = ActivatePromoteMode::Activate;
    /// The form that is to be activated, or the one that is to be left behind.
    const WrestlerData* form = nullptr;

    static int CountHeld(const RewardEntry& cost);
    static bool IsHeld(const RewardEntry& cost) { return CountHeld(cost) >= cost.Amount; }

    bool IsPromotion() const { return mode == ActivatePromoteMode::Promote; }
    /// The shards or the poster that it takes. A form that has none gives an entry without an item.
    RewardEntry GetToken() const;
    /// The currencies that it takes beside those.
    std::vector<RewardEntry> GetFees() const;
    /// Returns the first cost that the player cannot pay.
    std::optional<RewardEntry> FindShortfall() const;

    /// Offers that, or tells the player where it is won. `bought` is done once he holds it. If he declines, he is asked
    /// again after his next visit to the store, provided that he can pay by then.
    void OfferWhatIsLacking(const RewardEntry& cost, Completion bought) const;
    /// Asks again, if the player can pay by now.
    void OfferIfAffordable() const;
    /// Blocks input until the server has answered; the player is told of a refusal. `placed` is done once the roster
    /// has changed. During the first-time flow, an activation happens on this device alone.
    void Place(Completion placed) const;
};
