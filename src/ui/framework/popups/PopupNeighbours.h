#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/LiveComponents.h"

// What popups and toasts ask of the features around them. A feature's component derives from one of these and is
// found in the scene; where there is none, the step is skipped.

class IWallet {
public:
    virtual int GetHardCurrency() const = 0;
    virtual int GetSoftCurrency() const = 0;
    /// Queues the offer to activate or promote a superstar, if the player owns him and can pay for it.
    virtual void OfferIfAffordable(int activatePromoteMode, std::string_view wrestlerID) = 0;
};

/// Present in the scenes from which the store can be opened.
class IStoreEntrance {
public:
    virtual bool IsStoreOpen() const = 0;
    virtual void ShowStore(std::string_view tab) = 0;
    /// `onBought` may be empty.
    virtual void ShowCashPackOffer(int missing, std::string actionText, std::function<void()> onBought,
                                   std::any promptContext) = 0;
};

/// Present while a battle runs.
class IBattlePause {
public:
    virtual bool IsPauseMenuOpen() const = 0;
    virtual void OnClickSettingsButton() = 0;
};

class IDeepLinkRouter {
public:
    /// Whether the screen that the link leads to is open already.
    virtual bool IsTargetOpen(std::string_view link) const = 0;
    virtual void HandleOnDeepLinkRequested(std::string_view link) = 0;
};

class IMissionTexts {
public:
    /// Nothing for an unknown mission.
    virtual std::optional<std::string> FindMissionDescription(std::string_view missionID) const = 0;
};

/// Present on devices that have one.
class IOnScreenKeyboard {
public:
    /// In screen units; 0 while it is hidden.
    virtual float GetKeyboardHeight() const = 0;
};
