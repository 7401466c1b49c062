#pragma once

#include "net/protocol/TournamentRecords.h"

class StoredPlayer;
class WrestlerItem;

/// A team as the others in a tournament see it.
struct TournamentTeam {
    static constexpr int mostFighters = 5;

    std::vector<GROpponentWrestlerData> wrestlers;
    int talent = 0;

    void Add(const WrestlerItem& wrestler);
    /// Adds the player's wrestlers of these groups, as they are now.
    void Add(const StoredPlayer& player, const std::vector<std::string>& groupIds);
};
