#pragma once

#include <string_view>

#include "engine/base/Hold.h"

// What the screens ask of the features around them. A feature's component derives from one of these and is found in
// the scene; where there is none, the step is skipped.

class ITitleBar {
public:
    /// A screen is about to open.
    virtual void HideTitleBarFor(std::string_view shortName) = 0;
    virtual void HideTitleBarOnClose() = 0;
};

class ITopBar {
public:
    virtual Hold HideTopBar() = 0;
    virtual void ShowMainMenuIcon() = 0;
    virtual void OnClickHome() = 0;
};

class IHomeScreen {
public:
    virtual void SetHomeShown(bool shown) = 0;
};

class IWaitIndicator {
public:
    /// Also while only its dark panel shows.
    virtual bool IsShown() const = 0;
    virtual Hold ShowInstant() = 0;
    virtual Hold ShowDarkPanelWithoutInputLock() = 0;
};

/// The tutorial and the analytics. Every one in the scene is told.
class IScreenObserver {
public:
    virtual void OnScreenOpening(std::string_view /*shortName*/) {}
    /// Its intro is over, after a push or when it has the focus again.
    virtual void OnScreenSettled(std::string_view /*shortName*/) {}
    virtual void OnScreenRemoved(std::string_view /*shortName*/) {}
};
