#pragma once

#include <string>
#include <vector>

/// The format of a fight: the size of the user's team against the size of each wave of opponents.
struct XvYMatchType {
    static const XvYMatchType SINGLE;

    int playerTeamSize = 0;
    std::vector<int> opponentWaveSizes = {};

    /// It is 0 beyond the last wave.
    int getOpponentWaveSize(int waveIndex) const;
    /// Whether there is a wave, and nobody's side is empty.
    bool isValid() const;
    bool EqualsWaveMatchup(int teamSize, int opponentTeamSize, int wave) const;
    /// As in "3v3v2".
    std::string ToString() const;

    bool operator==(const XvYMatchType&) const = default;
};
