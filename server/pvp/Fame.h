#pragma once

#include "net/protocol/WireFields.h"

class Call;
struct PVPTournamentEntry;

/// The fame that a player has won in one tournament. Wins in a row bring more of it, and it pays when it first reaches
/// a milestone.
struct Fame {
    int points = 0;
    /// The points up to which the milestones have been paid.
    int paidPoints = 0;
    int winStreak = 0;
    /// In Unix seconds.
    int64_t winStreakEnd = 0;

    /// Returns what the match has changed. `pins` are those that the player has suffered.
    int CountMatch(bool win, int pins);
    void PayMilestones(Call& call, const PVPTournamentEntry& tournament);
    bool HasWinStreak() const;

    void Describe(WireFields& f) {
        f("winStreak", winStreak);
        f("winStreakEnd", winStreakEnd);
        f("fame", points);
        f("paidFame", paidPoints);
    }
};
