#pragma once

#include "core/tables/GroupedDataManager.h"
#include "loot/rules/RewardEntry.h"

/// What an event pays for a number of points, or for a place on its leaderboard.
struct RBEBoardEntry {
    std::vector<RewardEntry> RewardEntries;

    /// Adds the rewards of a list such as "HardCurrency:50,SoftCurrency", and reports unknown items against the row.
    void AddRewardEntry(const LoadableData& parentRow, std::string_view text);
};

struct RBEMilestoneEntry : RBEBoardEntry {
    /// Its position in its table, from 1.
    int MilestoneIndex = 0;
    int MilestonePoint = 0;
    /// No other milestone of the file has the same number.
    int MilestoneNumID = 0;
};

/// The milestones of an event for one segment of its players, in ascending order of points.
class RBEMilestoneData : public LoadableData {
public:
    static constexpr std::string_view groupColumn = "RBEMilestoneID";

    std::vector<RBEMilestoneEntry> MilestoneEntries;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);

    // These give null where there is no such milestone.

    /// The last one that needs fewer points than these.
    const RBEMilestoneEntry* GetPreviousMilestoneEntry(int currentPoint) const;
    /// The last one that is reached.
    const RBEMilestoneEntry* GetCurrentMilestoneEntry(int currentPoint) const;
    /// The first one that is not reached.
    const RBEMilestoneEntry* GetNextMilestoneEntry(int currentPoint) const;
};

class RBEMilestoneDataManager : public GroupedDataManager<RBEMilestoneDataManager, RBEMilestoneData> {
public:
    RBEMilestoneDataManager();

    /// Null for an unknown number.
    const RBEMilestoneEntry* GetMilestoneEntryOfNumberID(int id) const;
};

/// The places of a leaderboard that share a reward. They end at a fixed rank, or at a share of the board.
struct RBELeaderboardEntry : RBEBoardEntry {
    int LeaderboardMin = 0;
    int LeaderboardMax = 0;
    /// -1 for none.
    int LeaderboardThresholdRank = -1;
    /// The fraction of the board that ranks below these places: 0.9 for the best tenth. -1 for none.
    float LeaderboardThresholdPercentile = -1;

    bool HasThresholdEntry() const { return LeaderboardThresholdRank > 0 || LeaderboardThresholdPercentile >= 0; }
    /// The last rank, on a board of that many players.
    int GetMax(int lbSize) const;
    /// "25", or "10%".
    std::string GetLeaderboardRankRangeString() const;
};

/// The rewards of a leaderboard, the best places first.
class RBELeaderboardData : public LoadableData {
public:
    static constexpr std::string_view groupColumn = "RBELeaderboardID";

    std::vector<RBELeaderboardEntry> LeaderboardEntries;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);

    /// The first and the last rank of an entry. A threshold entry begins where the one before it ends, and that shared
    /// rank belongs to the better one.
    std::pair<int, int> GetMinMax(const RBELeaderboardEntry& entry, int lbSize) const;
    /// Null for a rank without a reward.
    const RBELeaderboardEntry* GetCurrentLeaderboardEntry(int rank, int lbSize) const;
    /// The one to aim for: null at the top.
    const RBELeaderboardEntry* GetNextLeaderboardEntry(int rank, int lbSize) const;
};

class RBELeaderboardDataManager : public GroupedDataManager<RBELeaderboardDataManager, RBELeaderboardData> {
public:
    RBELeaderboardDataManager();
};
