/*
 * Watches the counters of the top bar while the player gains, spends and finishes levels. The
 * tests change the inventory or the account directly, let frames pass and compare what is shown
 * with what is held. Holds on the counters or on the whole bar delay or skip the counting.
 * IsCurrencyUpdating tells whether something is still on its way, and other notices wait for that.
 */
#include "core/params/MiscParams.h"
#include "frontend/navigation/FrontEndTest.h"
#include "modes/events/IEventCalendar.h"
#include "ui/framework/notices/FunctionNoticeNode.h"

namespace {

struct InfiniteHearts : Component, IEventCalendar {
    int GetInfiniteHeartsSecondsLeft() const override { return secondsLeft; }

    int secondsLeft = 125;
};

class TopBarTest : public FrontEndTest {
protected:
    // The coins are given before the bar exists, so they are its starting amount and not a gain to
    // be counted up.
    TopBarTest() {
        Give("SoftCurrency", 1000);
        OpenHome();
    }

    int GetShownCoins() const { return top->gains->GetShownAmount(CurrencyGains::Soft); }
    // The two frames give the bar time to notice a change. Without them nothing might be updating
    // yet, and the wait would end at once.
    static bool RunToRest() {
        RunFrames(2);
        return RunUntil(std::not_fn(TopMenuController::IsCurrencyUpdating));
    }
};

TEST_F(TopBarTest, WhatWasThereIsShownAtOnceAndSoIsWhatIsSpent) {
    EXPECT_FALSE(TopMenuController::IsCurrencyUpdating());
    Play("expect text Coins/Amount 1,000");
    // A loss is not counted down: the new amount stands after one frame and nothing is left
    // updating.
    inventory.ConsumeCurrencyFromInventoryLocal("SoftCurrency", 400, GRAnalyticsTransaction::IGNORE);
    Play("frames 1 \n expect text Coins/Amount 600");
    EXPECT_FALSE(TopMenuController::IsCurrencyUpdating());
}

TEST_F(TopBarTest, ACounterOnlyRisesWhileMoreArrivesAndEndsOnWhatIsHeld) {
    std::vector<int> shown;
    for (int frame = 0; frame < 600; ++frame) {
        // Two more gains arrive while earlier ones may still be counting. The sum is 1000 + 3 *
        // 333 = 1999.
        if (frame == 0 || frame == 5 || frame == 50) Give("SoftCurrency", 333);
        RunFrames();
        shown.push_back(GetShownCoins());
    }
    EXPECT_EQ(shown.front(), 1000);
    EXPECT_TRUE(std::ranges::is_sorted(shown));
    // Plain jumps would show just four values, 1000, 1333, 1666 and 1999, so a fifth one proves
    // that the counter runs in between.
    EXPECT_GT(std::set(shown.begin(), shown.end()).size(), 4u);
    Play("expect text Coins/Amount 1,999");
    EXPECT_FALSE(TopMenuController::IsCurrencyUpdating());
}

TEST_F(TopBarTest, HeldCountersGiveNothingAwayAndHiddenBarsLoseNothing) {
    Hold still = top->HoldCounters();
    Give("HardCurrency", 7);
    Play("wait 3 \n expect text Diamonds/Amount 0");
    still.Release();
    RunSeconds(0.4);
    ASSERT_TRUE(TopMenuController::IsCurrencyUpdating());

    // Hiding the bar cuts off a count that is under way. Once it is back, the full 7 must stand
    // there and must not be added again later.
    Hold hidden = top->HideTopBar();
    EXPECT_FALSE(TopMenuController::IsCurrencyUpdating());
    hidden.Release();
    Play("frames 2 \n expect text Diamonds/Amount 7 \n wait 3 \n expect text Diamonds/Amount 7");
}

TEST_F(TopBarTest, HeldCountersTellOfWhatIsPaidOnAnotherScreen) {
    const Hold still = top->HoldCounters();
    inventory.ConsumeCurrencyFromInventoryLocal("SoftCurrency", 400, GRAnalyticsTransaction::IGNORE);
    Play("frames 3 \n expect text Coins/Amount 1,000");
    // The hold is still in force, yet a newly opened screen makes the counter show what has been
    // spent.
    UIManager::Instance()->QueuePush("frontEnd_gacha_main");
    Play("wait text Coins/Amount 600");
}

TEST_F(TopBarTest, ANewLevelShowsItsGainsBeforeTheGoldenButtonMovesOn) {
    account.currentLevel = 1;
    account.RankXP = 3;
    Give("SoftCurrency", 250);
    // The button and the chest keep their old state while the gains are on show. Level 1 being
    // finished, the button then moves on to "Level 2".
    Play(R"(wait exists text:+250
            expect exists text:+3
            expect text startButtonLabel "Level 1"
            expect text starChest/progress "0/20"
            wait text startButtonLabel "Level 2")");
    ASSERT_TRUE(RunToRest());
    Play(R"(expect text starChest/progress "3/20"
            expect text levelChest/progress "1/10"
            expect text Rank 1
            expect gone Gain)");
}

TEST_F(TopBarTest, NewsWaitsUntilTheGainsOfALevelHaveBeenShown) {
    account.currentLevel = 1;
    Give("SoftCurrency", 250);
    Play("wait exists text:+250");
    bool isTold = false;
    FunctionNoticeNode::CreateGenericFunctionNotice("News", [&] { isTold = true; });
    EXPECT_FALSE(isTold);
    // A popup may open while the gains are running, but the notice has to wait for their end.
    UIManager::Instance()->QueuePush("general_settings_popup");
    Play("wait exists general_settings_popup within 0.5");
    EXPECT_FALSE(isTold);
    EXPECT_TRUE(RunUntil([&] { return isTold; }, 5));
}

// In this mode the three stars bring no gain to show, so the button and the chest move on at once.
TEST_F(TopBarTest, ALevelWithoutGainsAndStarsOfTheTournamentHoldNothingUp) {
    player.StateData.CurrentPuzzleMode = PuzzleMode::ToC;
    account.RankXP = 3;
    account.currentLevel = 1;
    Play(R"(wait text startButtonLabel "Level 2" within 1
            expect text starChest/progress "3/20")");
    EXPECT_FALSE(TopMenuController::IsCurrencyUpdating());
}

TEST_F(TopBarTest, InfiniteHeartsTakeTheNumbersPlaceWhileTheyLast) {
    MiscParams::Instance().Unload();
    MiscParams::Instance().LoadText(R"([{"Parameter": "InfiniteHeartsBoostID", "Value": "Boost_Hearts"}])");
    const auto boost = screen->AddComponent<InfiniteHearts>();
    Play("wait exists Hearts/infiniteMark \n expect gone Hearts/Amount");
    boost->secondsLeft = 0;
    Play("wait exists Hearts/Amount \n expect gone infiniteMark");
}

TEST_F(TopBarTest, AHeartFliesInWithoutLeavingTheCountersHeld) {
    top->GetHeartTweenStart(Vec3(0));
    Give("HealthPack", 1);
    // The counter stays at 0 while the heart is flying, and shows 1 once it has landed, without a
    // call to release anything.
    Play("frames 5 \n expect text Hearts/Amount 0 \n wait text Hearts/Amount 1 within 3");
}

}  // namespace
