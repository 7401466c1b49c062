#include <gmock/gmock.h>

#include "core/time/ServerClock.h"
#include "modes/events/rules/Deed.h"
#include "modes/events/tables/RBEBoardData.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"
#include "support/LogCapture.h"
#include "support/TextTables.h"

using testing::ElementsAre;

namespace {

class EventTablesTest : public testing::Test {
protected:
    TextTables tables;
};

TEST_F(EventTablesTest, APointMethodCountsTheDeedsThatItNames) {
    RBEPointMethodDataManager::Instance().LoadText(R"([
        {"PointType": "Win", "CompletionCondition": "win"},
        {"PointType": "HardWin", "CompletionCondition": "win", "CompletionType1": "difficulty:hard"},
        {"PointType": "Jelly", "CompletionCondition": "block", "CompletionType1": "Jelly"},
        {"PointType": "FiveOrMore", "CompletionCondition": "block", "CompletionType1": "5"},
        {"PointType": "Never", "CompletionCondition": "block", "CompletionType1": "0"}])");
    const struct {
        Deed deed;
        std::vector<std::string> counted;
    } cases[] = {
        {{.condition = "win"}, {"Win"}},
        {{.condition = "win", .types = {"difficulty:hard", "league:Moon"}}, {"Win", "HardWin"}},
        {{.condition = "block", .types = {"Jelly"}}, {"Jelly"}},
        {{.condition = "block", .comboLength = 4}, {}},
        {{.condition = "block", .comboLength = 7}, {"FiveOrMore"}},
        {{.condition = "gacha"}, {}},
    };
    for (const auto& [deed, expected] : cases) {
        std::vector<std::string> counted;
        for (const RBEPointMethodData* method : RBEPointMethodDataManager::Instance().GetDatabase()) {
            if (method->Validate(deed) > 0) counted.push_back(method->ID);
        }
        EXPECT_EQ(counted, expected) << deed.condition << " " << deed.comboLength;
    }
}

TEST_F(EventTablesTest, AGroupNeedsOneGoodRow) {
    const LogCapture log;
    RBEMilestoneDataManager& table = RBEMilestoneDataManager::Instance();
    table.LoadText(R"([{"RBEMilestoneID": "A", "ID": "x"}, {"RBEMilestoneID": "^", "ID": "1"},
                       {"RBEMilestoneID": "B", "ID": "?"}])");
    ASSERT_EQ(table.GetDataCount(), 1);
    EXPECT_EQ(table.GetData("A")->MilestoneEntries.size(), 1u);
    EXPECT_EQ(log.errors.size(), 2u);
}

TEST_F(EventTablesTest, ARankBelongsToTheBestPlacesThatHoldIt) {
    RBELeaderboardDataManager::Instance().LoadText(R"([
        {"RBELeaderboardID": "Board", "LeaderboardMin": 1, "LeaderboardMax": 1},
        {"RBELeaderboardID": "Board", "LeaderboardThreshold": "10"},
        {"RBELeaderboardID": "Board", "LeaderboardThreshold": "0.9"}])");
    const RBELeaderboardData& board = *RBELeaderboardDataManager::Instance().GetData("Board");
    const auto& [first, topTen, topTenth] =
        std::tie(board.LeaderboardEntries[0], board.LeaderboardEntries[1], board.LeaderboardEntries[2]);
    const struct {
        int rank;
        const RBELeaderboardEntry* current;
        const RBELeaderboardEntry* next;
    } cases[] = {{1, &first, nullptr},     {2, &topTen, &first},      {10, &topTen, &first},
                 {11, &topTenth, &topTen}, {100, &topTenth, &topTen}, {101, nullptr, &topTenth}};
    for (const auto& [rank, current, next] : cases) {
        EXPECT_EQ(board.GetCurrentLeaderboardEntry(rank, 1000), current) << rank;
        EXPECT_EQ(board.GetNextLeaderboardEntry(rank, 1000), next) << rank;
    }
    EXPECT_EQ(topTenth.GetLeaderboardRankRangeString(), "10%");
    EXPECT_EQ(topTenth.GetMax(5), 1) << "On a small board, one player still gets the reward.";
}

TEST_F(EventTablesTest, AWeeklyEventRunsUntilItsLastSecondAndThenWaitsForTheNextWeek) {
    RBEEventDataManager::Instance().LoadText(R"([{"EventID": "Weekly", "RepeatsWeekly": true,
        "StartTime": "2024-01-01T12:00:00Z", "EndTime": "2024-01-04T12:00:00Z"}])");
    const RBEEventData& event = *RBEEventDataManager::Instance().GetData("Weekly");
    DateTime now = *QZUtils::TryParseDateTime("2030-01-10T12:00:00Z");
    const Hold clock = QZUtils::HoldDeviceClock([&] { return now; });
    EXPECT_TRUE(RBEEventDataManager::EventLiveNow(event));
    EXPECT_EQ(RBEEventDataManager::SecondsUntilEventEnd(event), 0);

    now += std::chrono::seconds(1);
    EXPECT_FALSE(RBEEventDataManager::EventLiveNow(event));
    EXPECT_EQ(RBEEventDataManager::SecondsUntilEventStart(event), 4 * 24 * 60 * 60 - 1);
}

}  // namespace
