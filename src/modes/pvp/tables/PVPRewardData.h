#pragma once

#include "core/tables/GroupedDataManager.h"
#include "loot/rules/RewardEntry.h"

class PVPLeaderboardData;

/// What a tournament pays to those who end it in one league.
struct PVPLeaderboardEntry {
    const PVPLeaderboardData* LeaderboardLeague = nullptr;
    std::vector<RewardEntry> RewardEntries;
};

class PVPLeaderboardRewardData : public LoadableData {
public:
    static constexpr std::string_view groupColumn = "LeaderboardRewardID";

    /// The lowest league first.
    std::vector<PVPLeaderboardEntry> LeaderboardEntries;

    void Populate(const JsonObject&) override {}
    /// Throws for an unknown league.
    void AddRow(const JsonObject& row);

    /// Null for a league that gets nothing.
    const PVPLeaderboardEntry* FindEntry(std::string_view leagueId) const;
};

class PVPLeaderboardRewardDataManager
    : public GroupedDataManager<PVPLeaderboardRewardDataManager, PVPLeaderboardRewardData> {
public:
    PVPLeaderboardRewardDataManager();
};

/// What a tournament pays for a number of fame points.
struct PVPMilestoneEntry {
    int FamePointRequired = 0;
    std::vector<RewardEntry> RewardEntries;
};

class PVPMilestoneRewardData : public LoadableData {
public:
    static constexpr std::string_view groupColumn = "MilestoneID";

    /// In ascending order of fame.
    std::vector<PVPMilestoneEntry> MilestoneEntries;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);

    // Both give null where there is none.

    /// The first that needs more fame.
    const PVPMilestoneEntry* GetNextMilestoneEntry(int currentFame) const;
    /// The last that needs less.
    const PVPMilestoneEntry* GetLastMilestoneEntry(int currentFame) const;
};

class PVPMilestoneRewardDataManager : public GroupedDataManager<PVPMilestoneRewardDataManager, PVPMilestoneRewardData> {
public:
    PVPMilestoneRewardDataManager();
};
