#pragma once

#include "core/Neighbour.h"

/// The fight cards, which lock superstars in for a series of battles.
class IFightCards {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// The whole roster has come from the server.
    virtual void RefreshWrestlerListInFightCards() {}
};
