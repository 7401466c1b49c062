#include <gtest/gtest.h>

#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "support/TextTables.h"

using namespace std::chrono_literals;

namespace {

/// Midnight on the US Pacific coast.
constexpr DateTime firstStart = std::chrono::sys_days(std::chrono::year(2024) / 1 / 1) + 8h;

class TournamentTablesTest : public testing::Test {
protected:
    TextTables tables;
};

TEST_F(TournamentTablesTest, TheScheduleBeginsAnewWithOtherIds) {
    PVPScheduleDataManager::Instance().LoadText(R"([
        {"SeasonID": "Spring", "SeasonDisplayName": "!!SPRING", "TournamentID": "A", "Start": "2024-01-01", "End": "2024-01-03"},
        {"SeasonID": "^", "TournamentID": "B", "Start": "2024-01-03", "End": "2024-01-05"},
        {"SeasonID": "Summer", "TournamentID": "C", "Start": "2024-01-06", "End": "2024-01-08"}])");
    ASSERT_EQ(PVPScheduleDataManager::Instance().GetDataCount(), 2);
    const std::tuple<DateTime, std::string, std::string> cases[] = {
        {firstStart, "A-2024-01-01", "Spring-2024-01-01"},
        {firstStart + 48h - 1s, "A-2024-01-01", "Spring-2024-01-01"},
        {firstStart + 48h, "B-2024-01-03", "Spring-2024-01-01"},
        {firstStart + 24h * 5, "C-2024-01-06", "Summer-2024-01-06"},
        {firstStart + 24h * 7, "A-2024-01-08", "Spring-2024-01-08"},
        {firstStart + 24h * 7 * 100, "A-2025-12-01", "Spring-2025-12-01"},
    };
    for (const auto& [time, tournament, season] : cases) {
        const auto found = PVPScheduleDataManager::Instance().FindTournamentAt(time);
        ASSERT_TRUE(found) << tournament;
        EXPECT_EQ(found->TournamentID, tournament);
        EXPECT_EQ(found->SeasonID, season);
        EXPECT_LE(found->TournamentStartTime, time);
        EXPECT_GT(found->TournamentEndTime, time);
    }
    EXPECT_EQ(PVPScheduleDataManager::Instance().FindTournamentAt(firstStart + 48h)->SeasonName, "!!SPRING");
    EXPECT_FALSE(PVPScheduleDataManager::Instance().FindTournamentAt(firstStart + 24h * 4 + 1h)) << "between two";
    EXPECT_FALSE(PVPScheduleDataManager::Instance().FindTournamentAt(firstStart - 1s));
    const auto second = PVPScheduleDataManager::Instance().FindTournamentAt(firstStart + 48h);
    EXPECT_EQ(second->SeasonStartTime, firstStart);
    EXPECT_EQ(second->SeasonEndTime, firstStart + 96h);
}

TEST_F(TournamentTablesTest, TheScheduleFollowsDaylightSaving) {
    PVPScheduleDataManager::Instance().LoadText(R"([
        {"SeasonID": "Spring", "TournamentID": "A", "Start": "5/1/2019 17:00", "End": "12/1/2019 17:00"}])");
    const PVPTournamentEntry& entry = PVPScheduleDataManager::Instance().GetData(0)->Tournaments.front();
    EXPECT_EQ(QZUtils::ToIsoText(entry.TournamentStartTime), "2019-05-02T00:00:00Z");
    EXPECT_EQ(QZUtils::ToIsoText(entry.TournamentEndTime), "2019-12-02T01:00:00Z");

    PVPScheduleDataManager::Instance().LoadText(R"([
        {"SeasonID": "Spring", "TournamentID": "A", "Start": "1/1/2024 17:00", "End": "1/8/2024 17:00"}])");
    const DateTime summer = std::chrono::sys_days(std::chrono::year(2024) / 7 / 4);
    const auto repeated = PVPScheduleDataManager::Instance().FindTournamentAt(summer);
    ASSERT_TRUE(repeated);
    EXPECT_EQ(QZUtils::ToIsoText(repeated->TournamentStartTime), "2024-07-02T00:00:00Z");
}

TEST_F(TournamentTablesTest, AMilestoneThatIsJustReachedIsNeitherTheNextNorTheLast) {
    PVPMilestoneRewardData milestones;
    for (const int fame : {100, 200, 300}) milestones.AddRow({{"FamePointRequired", fame}});
    const auto getFame = [](const PVPMilestoneEntry* entry) { return entry ? entry->FamePointRequired : 0; };
    const std::tuple<int, int, int> cases[] = {{50, 0, 100}, {150, 100, 200}, {200, 100, 300}, {300, 200, 0}};
    for (const auto& [fame, last, next] : cases) {
        EXPECT_EQ(getFame(milestones.GetLastMilestoneEntry(fame)), last) << fame;
        EXPECT_EQ(getFame(milestones.GetNextMilestoneEntry(fame)), next) << fame;
    }
}

TEST_F(TournamentTablesTest, TheHighestLeagueIsOpenUpwards) {
    PVPLeaderboardDataManager::Instance().LoadText(R"([
        {"ID": "Unranked", "RankPointRangeStart": 800, "RankPointRangeEnd": 999},
        {"ID": "Gold", "RankPointRangeStart": 1000}])");
    const PVPLeaderboardDataManager& leagues = PVPLeaderboardDataManager::Instance();
    for (const auto& [points, league] : {std::pair(700, "Unranked"), {999, "Unranked"}, {1000, "Gold"}, {9999, "Gold"}})
        EXPECT_EQ(leagues.GetLeagueFor(points).ID, league) << points;
    EXPECT_EQ(leagues.GetData(0)->GetRangeText(), "800 - 999");
    EXPECT_EQ(leagues.GetData(1)->GetRangeText(), "1,000+");
}

}  // namespace
