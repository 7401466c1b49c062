/*
 * Answers questions about the format of a fight from the team size and the list of wave sizes,
 * with waves counted from 0.
 */
#include "battle/fight/rules/combat/XvYMatchType.h"

#include <fmt/ranges.h>

#include <algorithm>

const XvYMatchType XvYMatchType::SINGLE{1, {1}};

int XvYMatchType::getOpponentWaveSize(int waveIndex) const {
    // Only the upper end is checked, so the index must not be negative.
    return waveIndex < std::ssize(opponentWaveSizes) ? opponentWaveSizes[waveIndex] : 0;
}

bool XvYMatchType::isValid() const {
    // The test for an empty list has to come first, because the minimum of an empty range is
    // undefined.
    return playerTeamSize > 0 && !opponentWaveSizes.empty() && std::ranges::min(opponentWaveSizes) > 0;
}

bool XvYMatchType::EqualsWaveMatchup(int teamSize, int opponentTeamSize, int wave) const {
    return teamSize == playerTeamSize && wave < std::ssize(opponentWaveSizes) &&
           opponentWaveSizes[wave] == opponentTeamSize;
}

std::string XvYMatchType::ToString() const {
    return fmt::format("{}v{}", playerTeamSize, fmt::join(opponentWaveSizes, "v"));
}
