#pragma once

#include <optional>

#include "core/Neighbour.h"
#include "core/time/DateTime.h"
#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "inventory/rules/SlotBucket.h"
#include "superstars/rules/IWrestlerOwner.h"

/// The fight cards, which lock superstars in for a series of battles.
class IFightCards {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// The whole roster has come from the server.
    virtual void RefreshWrestlerListInFightCards() {}
    /// The buckets of the pending battle's card. Each takes as many of the card's wrestlers, in order, as it has slots.
    virtual std::vector<SlotBucket> GetCurrentSlotBuckets() const { return {}; }
    /// Returns true if the player has to be warned before leaving the card's hub. `leave` runs once if they agree.
    virtual bool CheckAndShowWarning(bool /*isHeadingHome*/, Callback<> /*leave*/) { return false; }
    /// Keeps the fractions of health that the opponents of a quest have left, for the next fight against them.
    virtual void UpdateOpponentHealth(std::string_view /*leagueId*/, std::string_view /*questId*/,
                                      const std::vector<float>&) {}
    virtual void RecordPlayerVictory(const std::vector<std::string>& /*beatenWrestlerIds*/) {}
};
