#pragma once

#include <span>
#include <vector>

#include "modes/lineup/rules/LineupSlots.h"

/// The best line-up that the player's wrestlers can make.
struct LineupAutoFill {
    /// One for each place. A place that nobody can fill is empty.
    std::vector<WrestlerPtr> lineup;
    /// Somebody was left out of a place because his health is not full.
    bool hasInjuredWrestlers = false;

    /// Fills the most demanding places first. Whoever is the only choice for a place is kept for it. `taken` has an
    /// entry for each place, or none at all, and whoever stands there stays.
    LineupAutoFill(const LineupSlots& slots, std::span<const WrestlerPtr> roster, std::vector<WrestlerPtr> taken = {});
};
