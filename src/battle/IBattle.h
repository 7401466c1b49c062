#pragma once

#include "core/Neighbour.h"

/// The running battle. The defaults hold while none runs.
class IBattle {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual float GetScoreMultiplier() const { return 1; }
    virtual float GetPowerBoostAmount() const { return 0; }
};
