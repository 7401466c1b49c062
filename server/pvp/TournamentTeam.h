#pragma once

#include "net/protocol/TournamentRecords.h"

class WrestlerItem;

/// A team as the others in a tournament see it.
struct TournamentTeam {
    static constexpr int mostFighters = 5;

    std::vector<GROpponentWrestlerData> wrestlers;
    int talent = 0;

    void Add(const WrestlerItem& wrestler);
};
