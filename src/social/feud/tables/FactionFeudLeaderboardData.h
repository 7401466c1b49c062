#pragma once

#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"

/// What a faction wins with its rank at the end of a feud. A tier holds from its rank down to the next tier's.
struct FactionFeudLeaderboardTierData {
    int minimumRank = 0;
    /// A row of the trophies; empty for none.
    std::string trophyReward;
    std::vector<RewardEntry> seasonEndRewards;
};

/// The prizes of a feud. All rows with its id belong to it, and so does a row with "^" below one of them.
class FactionFeudLeaderboardData : public LoadableData {
public:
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
    : public DataManager<FactionFeudLeaderboardDataManager, FactionFeudLeaderboardData> {
public:
    FactionFeudLeaderboardDataManager() : DataManager("db_FactionWarsLeaderboards.json") { AddRewardTables(*this); }

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
