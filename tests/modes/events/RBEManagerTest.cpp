#include "modes/events/RBEManager.h"

#include "frontend/sidebar/tables/SidebarLinkData.h"
#include "modes/events/EventMemory.h"
#include "support/ProfileTest.h"

namespace {

class RBEManagerTest : public ProfileTest {
protected:
    /// Does what the server's list of events would, with this one running from now on.
    void ReceiveEvent(int seconds, std::string_view id = eventId) {
        JsonObject row = RBEEventDataManager::Instance().GetData(id)->columns;
        row["StartTime"] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(now));
        row["EndTime"] = QZUtils::ToIsoText(QZUtils::EpochToDateTime(now + seconds));
        events->ParseRBEEvents({{row}});
    }

    void ReceiveScore(int score) { events->ParseRBEProgress({{.eventID = eventId, .score = score}}); }
    int GetPresentedScore() const { return events->GetPresentedRBEUser(eventId)->Progress.score; }

    static constexpr char eventId[] = "Event_Pancakes";
    Ref<RBEManager> events = screen->AddComponent<RBEManager>();
};

TEST_F(RBEManagerTest, WhatComesAfterTheFirstNewsOfARunIsPresentedAsNew) {
    ReceiveEvent(100);
    ReceiveScore(0);
    ReceiveScore(300);
    EXPECT_EQ(GetPresentedScore(), 0);

    // The same event comes again.
    now += 200;
    ReceiveEvent(100);
    EXPECT_EQ(events->GetRBEUser(eventId), nullptr);
    ReceiveScore(20);
    ReceiveScore(60);
    EXPECT_EQ(GetPresentedScore(), 20);
}

TEST_F(RBEManagerTest, TheEndOfARunInWhichThePlayerHasScoredIsNewsOnce) {
    ReceiveEvent(100);
    ReceiveScore(30);
    EventMemory::Keep(EventMemory::Progress::Reported, *events->GetRBEUser(eventId));
    EXPECT_THAT(EventMemory::TakeEnded(), testing::IsEmpty());
    now += 100;
    ReceiveEvent(100, "Event_Champions");
    const RBEEventPtr other = events->FindEvent("Event_Champions");
    EventMemory::Keep(EventMemory::Progress::Reported, {other, {.eventID = other->ID}});
    EXPECT_THAT(EventMemory::TakeEnded(), testing::ElementsAre(eventId));
    now += 100;
    EventMemory::MarkEndAsTold(*other);
    EXPECT_THAT(EventMemory::TakeEnded(), testing::IsEmpty());

    // Some servers go on listing it.
    ReceiveEvent(-1);
    const std::string method = events->FindEvent(eventId)->PointMethodGroup->MethodEntries[0]->ID;
    events->ParseRBEProgress({{.eventID = eventId, .score = 30, .eventPoints = {{method, 1000}}}});
    EXPECT_THAT(EventMemory::TakeEnded(), testing::IsEmpty());
}

TEST_F(RBEManagerTest, WhoeverFollowsAPointMethodHearsWhatARequestHasAdded) {
    const std::string method = RBEEventDataManager::Instance().GetData(eventId)->PointMethodGroup->MethodEntries[0]->ID;
    std::vector<int> heard;
    const RBEIncrementalProgress::Handler hear(&*events,
                                               [&](const std::string&, int added) { heard.push_back(added); });
    events->incrementalProgress.RegisterIncrementalProgressHandler(method, hear);
    EXPECT_THROW(events->incrementalProgress.RegisterIncrementalProgressHandler(method, hear), std::runtime_error);
    ReceiveEvent(100);
    for (const int count : {3, 3, 7})
        events->ParsePartialUpdatedRBEProgress({{.eventID = eventId, .eventPoints = {{method, count}}}});
    EXPECT_THAT(heard, testing::ElementsAre(3, 4));
}

TEST_F(RBEManagerTest, TheStatusTellsWhetherThePlayerHasScoredOrCanClaim) {
    ReceiveEvent(100);
    EXPECT_EQ(events->GetProgressStatusType(eventId), RBEProgressStatus::Open);
    ReceiveScore(30);
    EXPECT_EQ(events->GetProgressStatusType(eventId), RBEProgressStatus::Progress);
    const auto& milestones = events->GetRBEUser(eventId)->GetMilestones()->MilestoneEntries;
    events->ParseRBEProgress(
        {{.eventID = eventId, .score = 60, .claimableMilestones = {milestones.front().MilestoneNumID}}});
    EXPECT_EQ(events->GetProgressStatusType(eventId), RBEProgressStatus::Claim);
    EXPECT_EQ(events->GetProgressScore(eventId), 30) << "He has not looked since.";
}

TEST_F(RBEManagerTest, AnEventHasAPlateAboveItsLowestLevelUntilItEnds) {
    const auto countPlates = [this] { return events->GetNumCurrentRunningRBEofType(SidebarLinkSubtype::Individual); };
    ReceiveEvent(100);
    account.currentLevel = 4;
    EXPECT_EQ(countPlates(), 0);
    account.currentLevel = 5;
    EXPECT_EQ(countPlates(), 1);
    EXPECT_EQ(events->GetFirstEndOfCurrentRBEs(), QZUtils::EpochToDateTime(now + 100));
    now += 100;
    EXPECT_EQ(countPlates(), 0);
    EXPECT_EQ(events->GetFirstEndOfCurrentRBEs(), DateTime::max());
}

TEST_F(RBEManagerTest, AnEventOfFactionsIsOnlyNewsForWhoeverMayJoinOne) {
    ReceiveEvent(100, "Event_Potluck");
    account.currentLevel = 1;
    EXPECT_EQ(events->GetCurrentRBEStackCount(), 0);
    account.currentLevel = 20;
    EXPECT_EQ(events->GetCurrentRBEStackCount(), -1);
}

TEST_F(RBEManagerTest, AnItemIsFoundWhereThePlayerHasNotCollectedItYet) {
    account.currentLevel = 5;
    ReceiveEvent(100);
    ReceiveScore(130);
    const auto isFound = [this](std::string_view itemId) {
        return !events->FindPrizes([=](const RewardEntry& reward) { return reward.GetItemID() == itemId; }).empty();
    };
    EXPECT_FALSE(isFound("XP_Small"));
    EXPECT_TRUE(isFound("QuestGachaToken"));
}

TEST_F(RBEManagerTest, AnEventWithoutSegmentsIsNotListed) {
    JsonObject row = RBEEventDataManager::Instance().GetData(eventId)->columns;
    row.erase("RBESegmentGroup");
    events->ParseRBEEvents({{row}});
    EXPECT_THAT(events->GetLiveEvents(RBEEventData::valueRegularRBEPlacement), testing::IsEmpty());
}

}  // namespace
