#include "modes/events/RBEManager.h"

#include "frontend/sidebar/tables/SidebarLinkData.h"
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

TEST_F(RBEManagerTest, AnEventHasAPlateAboveItsLowestLevelUntilItEnds) {
    const auto countPlates = [this] { return events->GetNumCurrentRunningRBEofType(SidebarLinkSubtype::Individual); };
    ReceiveEvent(100);
    account.currentLevel = 4;
    EXPECT_EQ(countPlates(), 0);
    account.currentLevel = 5;
    EXPECT_EQ(countPlates(), 1);
    now += 100;
    EXPECT_EQ(countPlates(), 0);
}

TEST_F(RBEManagerTest, AnEventOfFactionsIsOnlyNewsForWhoeverMayJoinOne) {
    ReceiveEvent(100, "Event_Potluck");
    account.currentLevel = 1;
    EXPECT_EQ(events->GetCurrentRBEStackCount(), 0);
    account.currentLevel = 20;
    EXPECT_EQ(events->GetCurrentRBEStackCount(), -1);
}

TEST_F(RBEManagerTest, AnEventWithoutSegmentsIsNotListed) {
    JsonObject row = RBEEventDataManager::Instance().GetData(eventId)->columns;
    row.erase("RBESegmentGroup");
    events->ParseRBEEvents({{row}});
    EXPECT_THAT(events->GetLiveEvents(RBEEventData::valueRegularRBEPlacement), testing::IsEmpty());
}

}  // namespace
