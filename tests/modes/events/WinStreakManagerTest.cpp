#include "modes/events/WinStreakManager.h"

#include "modes/events/rules/WinStreakData.h"
#include "profile/save/Saved.h"
#include "support/ProfileTest.h"
#include "ui/framework/notices/GameNoticeManager.h"

namespace {

class WinStreakManagerTest : public ProfileTest {
protected:
    WinStreakManagerTest() { account.currentLevel = 20; }

    void Report(int wins, int64_t start) {
        streaks->LoadWinStreak({{"current_streak_event_id", "HotWeek"},
                                {"current_streak", std::to_string(wins)},
                                {"curr_window_start", std::to_string(start)},
                                {"curr_window_end", std::to_string(now + 100)}});
    }

    Ref<GameNoticeManager> notices = screen->AddComponent<GameNoticeManager>();
    Ref<WinStreakManager> streaks = screen->AddComponent<WinStreakManager>();
};

TEST_F(WinStreakManagerTest, ALossIsRememberedUntilItIsShownOrTheNextRunBegins) {
    const int64_t start = now;
    Report(3, start);
    EXPECT_EQ(Saved<WinStreakData>().HighestStreakLevelDisplayed, -1);
    streaks->UpdateBestShownStreakLevelWithPopup();
    EXPECT_EQ(Saved<WinStreakData>().HighestStreakLevelDisplayed, 3);

    // Saves know the start only to the nearest 128 seconds, which must not look like another run.
    Report(0, start);
    EXPECT_EQ(WinStreakManager::GetLostWins(), 3);
    EXPECT_EQ(Saved<WinStreakData>().HighestStreakLevelDisplayed, 0);
    WinStreakManager::MarkLossAsShown();
    EXPECT_EQ(WinStreakManager::GetLostWins(), 0);

    Report(4, start);
    Report(0, start + 7 * 24 * 60 * 60);
    EXPECT_EQ(WinStreakManager::GetLostWins(), 0) << "That streak has ended with its event.";
    EXPECT_EQ(Saved<WinStreakData>().HighestStreakLevelDisplayed, -1);
}

TEST_F(WinStreakManagerTest, ATierThatTheNextOneHasOvertakenIsToldAtHome) {
    const auto isTold = [&](int wins) {
        Report(wins, now);
        streaks->UpdateBestShownStreakLevelWithPopup();
        const bool isShown = notices->IsShowingNotification();
        notices->ClearAll();
        return isShown;
    };
    EXPECT_FALSE(isTold(0));
    EXPECT_TRUE(isTold(1)) << "A new event introduces itself with the first win.";
    EXPECT_FALSE(isTold(2));
    EXPECT_TRUE(isTold(4));
    EXPECT_FALSE(isTold(4));
}

TEST_F(WinStreakManagerTest, RunsForThoseWhoTakePartUntilItsEnd) {
    Report(7, now);
    ASSERT_TRUE(streaks->GetRunningWinStreak());
    EXPECT_EQ(streaks->GetRunningWinStreakLevel(), 5) << "There is no higher tier.";
    EXPECT_FALSE(streaks->GetRunningWinStreak()->tierBoosts.empty());
    account.currentLevel = 2;
    EXPECT_FALSE(streaks->GetRunningWinStreak());
    account.currentLevel = 20;
    now += 100;
    EXPECT_FALSE(streaks->GetRunningWinStreak());
    streaks->LoadWinStreak(
        {{"current_streak_event_id", "HotWeek"}, {"current_streak", 3}, {"curr_window_end", now + 1}});
    EXPECT_EQ(streaks->GetRunningWinStreak().value_or(IWinStreak::WinStreak()).totalWins, 3)
        << "Some servers write numbers as such.";
}

}  // namespace
