#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/Neighbour.h"

// What popups and toasts ask of the features around them. A feature's component derives from one of these and is
// reached with `Neighbour<I>()`.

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
    static constexpr Presence presence = Presence::Sometimes;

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
