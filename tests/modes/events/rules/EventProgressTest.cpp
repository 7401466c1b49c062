#include "battle/level/rules/LevelFixture.h"
#include "modes/events/rules/BoardPoints.h"
#include "modes/events/rules/MissionTileCell.h"
#include "modes/events/rules/RBEEventSaveData.h"
#include "support/TextTables.h"

namespace {

constexpr char methods[] = R"([
    {"PointType": "Red", "CompletionCondition": "block", "CompletionType1": "Red", "CompletionCount": 2, "Score": 10},
    {"PointType": "Three", "CompletionCondition": "block", "CompletionType1": "3", "CompletionCount": 1, "Score": 1}])";
constexpr char groups[] = R"([{"PointMethodGroup": "All", "PointType": "Red"},
                              {"PointMethodGroup": "All", "PointType": "Three"}])";
constexpr char milestones[] = R"([
    {"RBEMilestoneID": "M", "ID": "1", "MilestonePoints": 10}, {"RBEMilestoneID": "M", "ID": "2", "MilestonePoints": 20},
    {"RBEMilestoneID": "M", "ID": "3", "MilestonePoints": 30}])";
constexpr char segments[] = R"([{"SegmentGroup": "S", "SegmentsID": "All", "Milestone": "M"}])";

/// An event with three milestones, at 10, 20 and 30 points.
class EventProgressTest : public LevelFixture {
protected:
    EventProgressTest() {
        RBEPointMethodDataManager::Instance().LoadText(methods);
        RBEPointMethodGroupDataManager::Instance().LoadText(groups);
        RBEMilestoneDataManager::Instance().LoadText(milestones);
        RBESegmentDataManager::Instance().LoadText(segments);
        event->Populate({{"EventID", "E"}, {"PointMethodGroup", "All"}, {"RBESegmentGroup", "S"}});
    }

    TextTables tables;
    const std::shared_ptr<RBEEventData> event = std::make_shared<RBEEventData>();
};

TEST_F(EventProgressTest, ALevelsBoardEarnsPointsByPiecesAndMatches) {
    Begin({"RRRR", "GGBB", "KKKW", "WWPP"});
    EXPECT_EQ(GetBoardPoints(*event, *run, ""), 0);
    Move("A1");
    EXPECT_EQ(GetBoardPoints(*event, *run, ""), 2 * 10 + 1);
}

TEST_F(EventProgressTest, ACellShowsWhatWaitsElseTheNextGoalElseTheLast) {
    const struct {
        int score;
        std::vector<int> waiting;
        int target;
        bool isComplete;
    } cases[] = {
        {0, {}, 10, false}, {15, {}, 20, false}, {35, {3, 2}, 20, false}, {30, {}, 30, true}, {35, {}, 30, true}};
    for (const auto& [score, waiting, target, isComplete] : cases) {
        const EventProgressRecord record{.eventID = "E", .score = score, .claimableMilestones = waiting};
        const MissionTileCell cell(event, std::make_shared<RBEUser>(event, record));
        EXPECT_EQ(cell.target, target) << score;
        EXPECT_EQ(cell.IsComplete(), isComplete) << score;
    }
    EXPECT_EQ(MissionTileCell(event, nullptr).target, 10);
}

TEST_F(EventProgressTest, WhatAFactionReachesIsNoRewardForAMemberWithoutPoints) {
    event->Populate(
        {{"EventID", "E"}, {"EventType", "Faction"}, {"PointMethodGroup", "All"}, {"RBESegmentGroup", "S"}});
    const RBEUser idle(event, {.eventID = "E", .score = 30, .eventPoints = {{"Red", 1}}});
    EXPECT_EQ(idle.GetLastClaimed(), nullptr);
    EXPECT_FALSE(idle.HasAllRewards());
    const RBEUser scorer(event, {.eventID = "E", .score = 30, .eventPoints = {{"Red", 2}}});
    EXPECT_TRUE(scorer.HasAllRewards());
}

TEST_F(EventProgressTest, WhatHasBeenSeenOfAnEventStaysWithItInAnyPlace) {
    const auto makeEvent = [](const char* id, const char* start) {
        const auto running = std::make_shared<RBEEventData>();
        running->Populate({{"EventID", id}, {"StartTime", start}});
        return running;
    };
    const RBEEventPtr old = makeEvent("Old", "2030-01-05T12:00:00Z");
    const RBEEventPtr cup = makeEvent("Cup", "2030-01-07T12:00:00Z");
    const RBEEventPtr late = makeEvent("Late", "2030-01-06T12:00:00Z");
    RBEEventSaveData saved;
    EXPECT_TRUE(saved.Place({old, cup}));
    saved.Find("Cup")->ForceShowStatus = ForceShownStatus::NewShown;
    saved = FromWire<RBEEventSaveData>(ToWire(saved));
    EXPECT_FALSE(saved.Place({old, cup}));

    EXPECT_TRUE(saved.Place({late, cup}));
    EXPECT_TRUE(saved.Place({cup, late}));
    EXPECT_EQ(saved.Find("Cup")->ForceShowStatus, ForceShownStatus::NewShown);
    EXPECT_EQ(saved.Find("Late")->ForceShowStatus, ForceShownStatus::NewUnshown);
    EXPECT_EQ(saved.Find("Old"), nullptr);

    EXPECT_TRUE(saved.Place({makeEvent("Cup", "2030-01-14T12:00:00Z")}));
    EXPECT_EQ(saved.Find("Cup")->ForceShowStatus, ForceShownStatus::NewUnshown) << "It has begun anew.";
}

}  // namespace
