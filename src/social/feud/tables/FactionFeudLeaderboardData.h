#pragma once

#include "core/tables/GroupedDataManager.h"
#include "loot/rules/RewardEntry.h"

/// What a faction wins with its rank at the end of a feud. A tier holds from its rank down to the next tier's.
struct FactionFeudLeaderboardTierData {
    int minimumRank = 0;
    /// A row of the trophies; empty for none.
    std::string trophyReward;
    std::vector<RewardEntry> seasonEndRewards;
};

/// The prizes of a feud.
class FactionFeudLeaderboardData : public LoadableData {
public:
    static constexpr const char* groupColumn = "LeaderboardID";
    /// In the order of their ranks.
    std::vector<FactionFeudLeaderboardTierData> tiers;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);

    /// Null for a rank below 1, and for one that wins nothing. The last tier is only for its own rank.
    const FactionFeudLeaderboardTierData* FindTier(int rank) const;
    /// Names the ranks of a tier: "First place", "Places 4 - 10".
    std::string GetPlaceText(const FactionFeudLeaderboardTierData& tier) const;
};

class FactionFeudLeaderboardDataManager
    : public GroupedDataManager<FactionFeudLeaderboardDataManager, FactionFeudLeaderboardData> {
public:
    FactionFeudLeaderboardDataManager() : GroupedDataManager("db_FactionWarsLeaderboards.json") {
        AddRewardTables(*this);
    }
};
