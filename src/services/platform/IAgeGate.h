#pragma once

#include "core/Neighbour.h"

/// Knows whether the player is old enough for chat, adverts and social networks, and asks him once.
class IAgeGate {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual bool PlayerAgeStatusSetYet() const { return true; }
    virtual bool IsPlayerUnderage() const { return false; }
    virtual bool PlayerAllowedToSeeAds() const { return true; }
    virtual bool IsSocialNetworkLocked() const { return false; }
    /// The popup stores the status when the player has answered.
    virtual void ShowAgeGatePopup(bool /*showCloseButton*/) {}
    /// Stores the status, also for social networks, as if the player had given this age.
    virtual void MarkPlayerByAge(int /*age*/) {}
};
