#include "loot/tables/GrabBagData.h"
#include "modes/events/tables/MissionData.h"
#include "net/protocol/EventRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/MissionRecords.h"
#include "server/HandlerTest.h"
#include "server/frame/Deeds.h"

namespace {

/// It is Monday noon.
class MissionBoardTest : public HandlerTest {
protected:
    MissionBoardMessage GetBoard() {
        for (const YKMessageResponse& message : Post(GetRulesBasedEventsRequest{}).messages) {
            if (message.type == MissionBoardMessage::type) return message.Read<MissionBoardMessage>();
        }
        return {};
    }
    const MissionRecord* Find(const MissionBoardMessage& board, std::string_view id) {
        const auto found = std::ranges::find(board.missions, id, &MissionRecord::id);
        return found == board.missions.end() ? nullptr : &*found;
    }
    void Do(std::string_view deed, int count) {
        AsHandler([=](Call& call) { Deeds::Tell(call, {deed, {}, count}); });
    }
    int Claim(std::string id) { return Post(ClaimMissionRequest{std::move(id)}).GetErrorCode(); }
};

TEST_F(MissionBoardTest, AJobPaysOnceADay) {
    Do("win", 4);
    EXPECT_EQ(Claim("Job_Wins"), ErrorCode::NotNow);
    Do("win", 4);
    const int coins = Ask(GetAllCurrencyRequest{}).amounts["SoftCurrency"];
    EXPECT_EQ(Claim("Job_Wins"), 0);
    EXPECT_EQ(Claim("Job_Wins"), ErrorCode::NotNow);
    EXPECT_EQ(Ask(GetAllCurrencyRequest{}).amounts["SoftCurrency"], coins + 300);

    Do("win", 5);
    MissionBoardMessage board = GetBoard();
    EXPECT_EQ(board.progress, 1);
    EXPECT_NE(Find(board, "Job_Wins")->coolDownEnd, "");
    EXPECT_EQ(Find(board, "Job_Wins")->progress.progress, 0) << "Nothing counts until it comes again.";
    now += std::chrono::days(1);
    board = GetBoard();
    EXPECT_EQ(Find(board, "Job_Wins")->coolDownEnd, "");
    EXPECT_EQ(Claim("Job_Wins"), ErrorCode::NotNow);
}

TEST_F(MissionBoardTest, AClockThatWasAheadLocksNoJob) {
    for (const int jump : {365, -365}) {
        now += std::chrono::days(jump);
        Do("win", 8);
        EXPECT_EQ(Claim("Job_Wins"), 0);
    }
}

constexpr std::pair<const char*, const char*> jobs[] = {{"win", "Job_Wins"},
                                                        {"battle", "Job_Ring"},
                                                        {"levelSS", "Job_Canteen"},
                                                        {"levelAbility", "Job_Coach"},
                                                        {"gacha", "Job_Boxes"}};

TEST_F(MissionBoardTest, JobsPayAlsoWhereTheirBagIsMissing) {
    const Hold demoRows([] { GrabBagDataManager::Instance().Unload(); });
    GrabBagDataManager::Instance().LoadText("[]");
    for (const auto& [deed, job] : jobs) {
        Do(deed, 5);
        EXPECT_EQ(Claim(job), 0) << job;
    }
}

TEST_F(MissionBoardTest, WhatALevelGivesBackIsNotObtained) {
    const Hold demoRows([] { MissionDataDataManager::Instance().Unload(); });
    MissionDataDataManager::Instance().LoadText(
        R"([{"ID": "Hearts", "CompletionCondition": "obtainItem", "X": "HealthPack"}])");
    const auto start = [this](const char* startId) { Ask(StartLevelRequest{.levelId = "Level1", .startId = startId}); };
    start("withdrawn");
    Ask(EndLevelRequest{.levelId = "Level1", .withdrawnStartId = "withdrawn"});
    start("won");
    Ask(EndLevelRequest{.levelId = "Level1", .stars = 1, .win = 1});
    EXPECT_EQ(Claim("Hearts"), ErrorCode::NotNow);
    Give("HealthPack");
    EXPECT_EQ(Claim("Hearts"), 0);
}

TEST_F(MissionBoardTest, FivePaidJobsFillABag) {
    for (const auto& [deed, job] : jobs) {
        EXPECT_EQ(Ask(GetAllCurrencyRequest{}).amounts["BagToken_Jobs"], 0) << job;
        Do(deed, 5);
        EXPECT_EQ(Claim(job), 0) << job;
    }
    EXPECT_EQ(Ask(GetAllCurrencyRequest{}).amounts["BagToken_Jobs"], 1);
    EXPECT_EQ(GetBoard().progress, 0);
}

TEST_F(MissionBoardTest, TheWeekendsJobGoesOnMondayUnlessItIsDone) {
    EXPECT_EQ(Find(GetBoard(), "Job_Weekend"), nullptr);
    now += std::chrono::days(5);
    Do("win", 11);
    const MissionBoardMessage board = GetBoard();
    ASSERT_NE(Find(board, "Job_Weekend"), nullptr);
    const std::chrono::seconds left(Find(board, "Job_Weekend")->progress.timeLeft);
    EXPECT_GT(left, std::chrono::days(1));
    now += left;
    EXPECT_EQ(Find(GetBoard(), "Job_Weekend"), nullptr);

    now -= std::chrono::seconds(1);
    Do("win", 1);
    now += std::chrono::seconds(1);
    EXPECT_EQ(Claim("Job_Weekend"), 0);
    EXPECT_EQ(Find(GetBoard(), "Job_Weekend"), nullptr);
}

}  // namespace
