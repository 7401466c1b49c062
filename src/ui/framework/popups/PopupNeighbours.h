#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/Neighbour.h"

// What popups and toasts ask of the features around them. A feature's component derives from one of these and is
// reached with `Neighbour<I>()`.

class IWallet {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual int GetHardCurrency() const { return 0; }
    virtual int GetSoftCurrency() const { return 0; }
    /// Queues the offer to activate or promote a superstar, if the player owns him and can pay for it.
    virtual void OfferIfAffordable(int /*activatePromoteMode*/, std::string_view /*wrestlerID*/) {}
};

/// The context of a purchase prompt, for the analytics: where the purchase was proposed, and what for.
struct PurchaseProposal {
    std::string location;
    std::string context;
};

/// Present in the scenes from which the store can be opened.
class IStoreEntrance {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual bool IsStoreOpen() const { return false; }
    virtual void ShowStore(std::string_view /*tab*/) {}
    /// `onBought` may be empty.
    virtual void ShowCashPackOffer(int /*missing*/, std::string /*actionText*/, std::function<void()> /*onBought*/,
                                   std::any /*promptContext*/) {}
};

/// Present while a battle runs.
class IBattlePause {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual bool IsPauseMenuOpen() const { return false; }
    virtual void OnClickSettingsButton() {}
};

/// Present in the front end.
class IDeepLinkRouter {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Whether the screen that the link leads to is open already.
    virtual bool IsTargetOpen(std::string_view /*link*/) const { return false; }
    virtual void HandleOnDeepLinkRequested(std::string_view /*link*/) {}
};

class IMissionTexts {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Nothing for an unknown mission.
    virtual std::optional<std::string> FindMissionDescription(std::string_view /*missionID*/) const { return {}; }
};

/// Present on devices that have one.
class IOnScreenKeyboard {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// In screen units; 0 while it is hidden.
    virtual float GetKeyboardHeight() const { return 0; }
};
