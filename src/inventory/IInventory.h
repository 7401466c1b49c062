#pragma once

#include "core/Neighbour.h"

class RewardEntry;

/// The inventory's screens and popups.
class IInventory {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Opens the popup that describes the reward's item, unless that is open already. With `noRedirect` the popup has
    /// no plates that lead elsewhere.
    virtual void ShowReward(const RewardEntry&, bool /*noRedirect*/) {}
    /// Opens the popup that explains the boosters of a level.
    virtual void ShowBoostInfo() {}
};
