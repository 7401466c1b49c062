/*
 * Loads what a tournament pays, by final league and by fame reached, as groups of rows that share
 * an id. AddRow appends one entry for each row, with its rewards read from numbered columns. The
 * lookups return pointers into these vectors, so the pointers hold only while the vectors stay
 * unchanged.
 */
#include "modes/pvp/tables/PVPRewardData.h"

#include <ranges>

#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "profile/tables/Cells.h"

TABLE(PVPLeaderboardRewardDataManager);
TABLE(PVPMilestoneRewardDataManager);

namespace {

/// Reads the columns that the prefix and the numbers from 1 to 4 name.
std::vector<RewardEntry> ReadTournamentRewards(const LoadableData& group, const JsonObject& row,
                                               std::string_view prefix) {
    std::vector<RewardEntry> rewards;
    for (int number = 1; number <= 4; ++number) {
        const std::string text = Cells::LoadText(row, fmt::format("{}{}", prefix, number));
        // A cell that yields no reward is skipped, so a place in the list need not match the
        // column's number.
        if (const std::optional<RewardEntry> reward = CreateRewardEntry(group, text)) rewards.push_back(*reward);
    }
    return rewards;
}

}  // namespace

void PVPLeaderboardRewardData::AddRow(const JsonObject& row) {
    const std::string league = Cells::LoadText(row, "LeaderboardID");
    // An unknown league throws here, which lets FindEntry read the league's ID without a null
    // check.
    LeaderboardEntries.push_back({PVPLeaderboardDataManager::Instance().GetData(league),
                                  ReadTournamentRewards(*this, row, "LeaderboardReward")});
}

const PVPLeaderboardEntry* PVPLeaderboardRewardData::FindEntry(std::string_view leagueId) const {
    const auto found =
        std::ranges::find(LeaderboardEntries, leagueId, [](const auto& entry) { return entry.LeaderboardLeague->ID; });
    return found == LeaderboardEntries.end() ? nullptr : &*found;
}

PVPLeaderboardRewardDataManager::PVPLeaderboardRewardDataManager()
    : GroupedDataManager("db_PVPLeaderboardReward.json") {
    // AddRow looks up leagues while this table loads, so theirs has to be loaded first.
    AddDependency(PVPLeaderboardDataManager::Instance());
    AddRewardTables(*this);
}

void PVPMilestoneRewardData::AddRow(const JsonObject& row) {
    MilestoneEntries.push_back(
        {QZUtils::LoadInt(row, "FamePointRequired", 0), ReadTournamentRewards(*this, row, "MilestoneReward")});
}

const PVPMilestoneEntry* PVPMilestoneRewardData::GetNextMilestoneEntry(int currentFame) const {
    for (const PVPMilestoneEntry& entry : MilestoneEntries) {
        // Both comparisons are strict, so a milestone exactly at the current fame is neither next
        // nor last. With milestones at 100, 200 and 300 and a fame of 200, the next is 300 and the
        // last is 100.
        if (entry.FamePointRequired > currentFame) return &entry;
    }
    return nullptr;
}

const PVPMilestoneEntry* PVPMilestoneRewardData::GetLastMilestoneEntry(int currentFame) const {
    for (const PVPMilestoneEntry& entry : std::views::reverse(MilestoneEntries)) {
        if (entry.FamePointRequired < currentFame) return &entry;
    }
    return nullptr;
}

PVPMilestoneRewardDataManager::PVPMilestoneRewardDataManager() : GroupedDataManager("db_PVPMilestoneReward.json") {
    AddRewardTables(*this);
}
