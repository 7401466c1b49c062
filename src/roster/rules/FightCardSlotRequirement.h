#pragma once

#include <string>
#include <vector>

#include "superstars/rules/WrestlerClass.h"

/// Whom a slot of a fight card or a feud admits: one wrestler, or whoever has all of some memberships.
struct FightCardSlotRequirement {
    std::string SuperStarID = {};
    /// These count only without a `SuperStarID`.
    std::vector<std::string> EraGroupIDs = {};

    bool IsEmpty() const { return SuperStarID.empty() && EraGroupIDs.empty(); }

    bool DoesWrestlerMeetRequirements(const WrestlerItem& wrestler) const {
        if (!SuperStarID.empty()) return CanHeFightThisMatch(wrestler, SuperStarID);
        return EraGroupIDs.empty() || CanHeFightThisMatch(wrestler, EraGroupIDs, true);
    }
};
