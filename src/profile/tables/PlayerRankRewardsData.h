#pragma once

#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"

/// What one rank of the player brings. Its id is the rank as a text.
class PlayerRankRewardsData : public LoadableData {
public:
    /// The name of the mode or menu that the rank unlocks; it may be empty.
    std::string Unlock;
    /// A text key.
    std::string Description;
    std::vector<RewardEntry> Rewards;

    void Populate(const JsonObject& row) override;
};

/// It has one row for each rank, from 1 on. Only a faulty row, which is left out, leaves a gap.
class PlayerRankRewardsDataManager : public DataManager<PlayerRankRewardsDataManager, PlayerRankRewardsData> {
public:
    PlayerRankRewardsDataManager();

    /// Null for a rank without a row.
    const PlayerRankRewardsData* GetRewardData(int rank) const { return GetData(std::to_string(rank), AllowNull); }
    /// The highest rank that has a row; 0 for an empty table.
    int GetLastRank() const;
    /// What a player has won on the way from one rank to a higher one.
    std::vector<RewardEntry> SumRewards(int oldRank, int newRank) const;
    /// False for a mode that no rank unlocks.
    bool IsModeUnlocked(std::string_view mode, int playerRank) const;
};
