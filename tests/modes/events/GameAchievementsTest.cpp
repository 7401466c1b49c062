#include "modes/events/IAchievements.h"
#include "net/features/GameFeature.h"
#include "services/platform/IPlatformIdentity.h"
#include "support/ProfileTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class GamesService : public Component, public IPlatformIdentity {
public:
    bool isSignedIn = true;
    std::vector<std::string> reports;

    bool IsSignedIn() const override { return isSignedIn; }
    void IncrementAchievement(std::string_view id, int steps) override {
        reports.push_back(fmt::format("{}+{}", id, steps));
    }
    void CompleteAchievement(std::string_view id) override { reports.emplace_back(id); }
    void ReportTalent(int talent) override { reports.push_back(fmt::format("talent {}", talent)); }
};

class GameAchievementsTest : public ProfileTest {
protected:
    GameAchievementsTest() {
        GameAchievementDataDataManager::Instance().LoadText(R"([
            {"ID": "Wins", "Condition": "Win_PVE", "ConditionCount": 3, "AchievementID_Google": "wins"},
            {"ID": "Level", "Condition": "Player_Level", "ConditionCount": 10, "Accumulate": false, "AchievementID_Google": "level"},
            {"ID": "Spent", "Condition": "CurrencySpend:HardCurrency", "ConditionCount": 100, "Accumulate": false, "AchievementID_Google": "spent"},
            {"ID": "Shift", "Condition": "Daily_Win_PVE", "ConditionCount": 2, "ResetType": "Daily", "AchievementID_Google": "shift"},
            {"ID": "Later", "Condition": "Win_PVE", "ConditionCount": 1, "AchievementID_Google": "Need_Real_ID"}])");
        GameFeatureManager::Instance()->Initialize();
    }

    static IAchievements& Achievements() { return Neighbour<IAchievements>(); }

    Ref<GamesService> service = screen->AddComponent<GamesService>();
};

TEST_F(GameAchievementsTest, CountsAddUpAndOthersAreReachedAtOnce) {
    using enum AchievementConditionType;
    Achievements().SetAchievement(Win_PVE, 1);
    Achievements().SetAchievement(Win_PVE, 2);
    Achievements().SetAchievement(Player_Level, 9);
    Achievements().SetCurrencyAchievement("HardCurrency", -60);
    Achievements().SetCurrencyAchievement("HardCurrency", -60);
    Achievements().SetCurrencyAchievement("HardCurrency", 500);
    Achievements().SetCurrencyAchievement("SoftCurrency", -500);
    EXPECT_THAT(service->reports, ElementsAre("wins+1", "wins+2"));
    EXPECT_EQ(account.Trackers.GetAccumulatedExperience("Later"), 3);

    service->reports.clear();
    Achievements().SetCurrencyAchievement("HardCurrency", -150);
    Achievements().SetAchievement(Player_Level, 10);
    Achievements().SetAchievement(Player_Level, 11);
    EXPECT_THAT(service->reports, ElementsAre("spent", "level"));
}

TEST_F(GameAchievementsTest, ADailyAchievementBeginsAnewAndIsOnlyReportedWhenItIsReached) {
    using enum AchievementConditionType;
    Achievements().SetAchievement(Daily_Win_PVE, 1);
    now += 24 * 60 * 60;
    Achievements().SetAchievement(Daily_Win_PVE, 1);
    EXPECT_THAT(service->reports, IsEmpty());
    Achievements().SetAchievement(Daily_Win_PVE, 1);
    EXPECT_THAT(service->reports, ElementsAre("shift"));
}

TEST_F(GameAchievementsTest, WhatIsReachedWhileSignedOutIsReportedLater) {
    service->isSignedIn = false;
    Achievements().SetAchievement(AchievementConditionType::Player_Level, 12);
    EXPECT_THAT(service->reports, IsEmpty());
    service->isSignedIn = true;
    Achievements().SetAchievement(AchievementConditionType::Player_Level, 12);
    EXPECT_THAT(service->reports, ElementsAre("level"));
}

}  // namespace
