#pragma once

#include <optional>
#include <string>

#include "core/util/NamedEnum.h"

namespace Analytics {

// The names are sent as they are written.
NAMED_ENUM(FightCardProgress, start, end, forfiet);

struct FightCardEntry {
    std::string transactionId;
    std::string tournamentId;
    int superstarsFilled = 0;
    int rewardTier = 0;
    /// The talent of the superstars who are locked in.
    int lockedPower = 0;
    /// It is known only when the player joins.
    std::optional<bool> autoFill = {};
    std::optional<int> entryFee = {};
};

void TrackFightCard(FightCardProgress progress, const FightCardEntry& entry);

}  // namespace Analytics
