#pragma once

#include "core/Neighbour.h"
#include "engine/base/Completion.h"

enum class MenuType;

/// Knows whether the player is old enough for chat, adverts and social networks, and asks him once. Until he has
/// answered, he counts as too young.
class IAgeGate {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual bool PlayerAgeStatusSetYet() const { return true; }
    virtual bool IsPlayerUnderage() const { return false; }
    virtual bool PlayerAllowedToSeeAds() const { return true; }
    /// Whether a video may be offered: the player may see it, or has not been asked for his consent yet.
    virtual bool MayOfferAds() const { return PlayerAllowedToSeeAds(); }
    /// To be called before a video is requested. Done when the player may see adverts, which is at once if he has
    /// agreed before; failed when he declines or is too young.
    virtual void AskAdsConsent(Completion agreed) { agreed.Done(); }
    /// Asks again, so that the player can change his mind.
    virtual void ShowAdsConsentPopup(Completion agreed) { agreed.Fail(); }
    virtual bool IsSocialNetworkLocked() const { return false; }
    virtual bool IsMenuAgeLocked(MenuType) const { return false; }
    /// The popup stores the status when the player has answered.
    virtual void ShowAgeGatePopup(bool /*showCloseButton*/) {}
    /// Stores the status, also for social networks, as if the player had given this age.
    virtual void MarkPlayerByAge(int /*age*/) {}
};
