#pragma once

#include <string>

#include "core/Neighbour.h"
#include "inventory/rules/ConsumableUsefulness.h"

/// The running battle. The defaults hold while none runs.
class IBattle {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// It is -1 without a level.
    virtual int GetLevelIndex() const { return -1; }
    /// The name of the superstar whose turn it is.
    virtual std::string GetCurrentWrestlerName() const { return {}; }

    virtual float GetScoreMultiplier() const { return 1; }
    virtual float GetPowerBoostAmount() const { return 0; }
    /// A fight answers with the rule of this name, on its board and its meters.
    virtual Usefulness IsUsefulInBattle(const ConsumableData&) const { return {}; }
};
