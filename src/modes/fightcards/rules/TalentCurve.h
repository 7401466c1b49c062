#pragma once

#include <vector>

/// How strong the opponents of a fight card are, from the first to the last. They rise with the talents of the player's
/// line-up: slowly while its weaker members keep pace, and faster or slower from its largest gap on.
struct TalentCurve {
    /// The opponents have this fraction of the line-up's talent.
    float difficulty = 0.8f;
    /// A line-up with less talent meets the opponents of this one.
    int minTalent = 500;
    /// The least talent by which each opponent is stronger than the one before.
    int minSlope = 100;
    /// The opponent from which on a line-up without a gap would rise by its second slope.
    int maxPoint = 9;
    // These two only shape the estimate of a match.
    float firstMatch = 0;
    float adjustment = 0;

    /// The line-up must not be empty. A single opponent faces the talent of the whole line-up.
    std::vector<int> GetTalents(std::vector<int> lineup, int opponentCount) const;
    /// A rough talent for the match at that position, of so many. The opponents are not made from it.
    int EstimateMatch(const std::vector<int>& lineup, int match, int matchCount) const;
};
