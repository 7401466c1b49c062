#pragma once

#include <span>

#include "loot/rules/RewardEntry.h"

class GrabBagData;
class LevelData;
class StoredPlayer;

/// Grants what one attempt at a level has earned, and lists it for the reply. A bag's token is opened on the spot.
class LevelPrizes {
public:
    /// They are in the form of `LevelEndedMessage::rewards`.
    std::vector<std::string> granted;

    explicit LevelPrizes(StoredPlayer& player) : player(player) {}

    /// Nothing is granted for an id that the tables lack.
    void GrantItem(std::string_view itemId, int amount);
    void GrantAwards(const LevelData& level);
    /// Each of the level's spawn items drops at most once, so an index that is repeated or unknown earns nothing.
    void GrantDrops(const LevelData& level, std::span<const int> spawnItemIndices, bool onlyShards);
    /// The rewards of a rank, and at every `LevelChestReach` ranks the key of the level chest.
    void GrantRank(int rank);
    /// What the tournament of champions pays in place of stars. They bring keys of that chest too.
    void GrantTournamentStars(int stars);

private:
    void Grant(const RewardEntry& reward, ObtainMethodType method);
    void OpenBag(const GrabBagData& bag, ObtainMethodType method);

    StoredPlayer& player;
    int openedBags = 0;
};
