#pragma once

#include "core/Neighbour.h"

/// The store's screens.
class IStore {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Has the store, if it is open, list the season's items anew after that time.
    virtual void RefreshSeasonItemsAfter(float /*seconds*/) {}
};
