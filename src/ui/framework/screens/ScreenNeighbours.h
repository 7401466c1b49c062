#pragma once

#include <string_view>

#include "core/Neighbour.h"
#include "engine/base/Hold.h"

// What the screens ask of the features around them. A feature's component derives from one of these and is
// reached with `Neighbour<I>()`.

/// Present in the front end.
class ITopBar {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Hides all the shared bars.
    virtual Hold HideTopBar() { return {}; }
    virtual void OnClickHome() {}
};

/// Present in the front end.
class IHomeScreen {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Whether it stands and has been filled.
    virtual bool IsPopulated() const { return true; }
};

/// Present from the first request to the game server on.
class IWaitIndicator {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Also while only its dark panel shows.
    virtual bool IsShown() const { return false; }
    virtual Hold ShowInstant() { return {}; }
    virtual Hold ShowDarkPanelWithoutInputLock() { return {}; }
};

/// The tutorial and the analytics. Every one in the scene is told.
class IScreenObserver {
public:
    virtual void OnScreenOpening(std::string_view /*shortName*/) {}
    /// Its intro is over, after a push or when it has the focus again.
    virtual void OnScreenSettled(std::string_view /*shortName*/) {}
    virtual void OnScreenRemoved(std::string_view /*shortName*/) {}
};
