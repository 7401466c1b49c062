#pragma once

#include <functional>
#include <string_view>

#include "core/Neighbour.h"

/// The way into the store from everywhere else.
class IStoreEntrance {
public:
    static constexpr Presence presence = Presence::Always;

    virtual bool IsStoreOpen() const { return false; }
    /// The tab is named as in `StoreTabType`. An open store only changes its tab.
    virtual void ShowStore(std::string_view /*tab*/) {}
    /// Calls back once, after the player's next visit to the store from this scene. A newer request replaces an older
    /// one.
    virtual void CallAfterVisit(std::function<void()> /*next*/) {}
};
