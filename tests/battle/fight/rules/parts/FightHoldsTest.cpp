#include "battle/fight/rules/RingTest.h"
#include "battle/fight/rules/parts/HealthCountdown.h"
#include "core/params/MiscParams.h"

using testing::ElementsAre;

namespace {

using enum GemType;
using enum PlayerType;

class FightHoldsTest : public RingTest {
protected:
    /// Comet has a finisher of that damage and a hold on two gems, and diva a kick-out.
    void StartWith(int damage, Keys opponents = {"diva"}) {
        Cast({"comet"}, opponents);
        AbilityData pinning, defensive;
        pinning.AutomaticPin = pinning.ExtraTurn = defensive.Defensive = true;
        const std::string amount = std::to_string(damage);
        finisher = AddMove("comet", {{"a3", amount}, {"a4", amount}}, pinning);
        hold = AddMove("comet", {{"a0", "GenericSubmission"},
                                 {"b0", amount},
                                 {"b1", amount},
                                 {"b2", "2"},
                                 {"b3", "2"},
                                 {"b4", "None"},
                                 {"b5", "None"},
                                 {"b6", "Manual"},
                                 {"b7", "None"}});
        push = AddMove("comet", {{"a0", "MovePinBarByNotch"}, {"b0", "12"}, {"b1", "12"}});
        kickOut = AddMove("diva", {{"a0", "KickoutAndGainHealth"}, {"b0", "1"}, {"b1", "1"}}, defensive);
        Start();
    }

    Lines HoldOn(CellIndex first, CellIndex second) {
        Lay(White, 2);
        Do(fight->UseMove(hold));
        fight->ToggleCell(first);
        fight->ToggleCell(second);
        return Do(fight->ConfirmSelection());
    }

    PinMeter& Meter() const { return fight->GetFight().pinMeter; }

    int finisher = 0, hold = 0, push = 0, kickOut = 0;
};

TEST_F(FightHoldsTest, ThePinnedSideTakesThreeTurnsAndIsCountedOut) {
    StartWith(900, {"diva", "lobster"});
    EXPECT_THAT(Do(fight->UseMove(finisher)), ElementsAre("comet move", "diva covered", "Opponent pinned"));
    EXPECT_EQ(fight->Tag(1), FightRefusal::Held);
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("diva struggles", "count 1", "Opponent pinned"));
    EXPECT_THAT(Tap(White, 5), ElementsAre("diva struggles", "Opponent pinned")) << "An extra turn is not counted.";
    Pass();
    EXPECT_THAT(Pass(), ElementsAre("diva struggles", "count 3", "diva out by pinfall", "lobster steps in", "User"));
    EXPECT_EQ(Get("comet").HP, Get("comet").MaxHP);
    EXPECT_EQ(Meter().GetCurrentNotchIndex(), 20);
    EXPECT_EQ(fight->GetPinsSuffered(Opponent), 1);
}

TEST_F(FightHoldsTest, APinfallWinsTheFight) {
    StartWith(10);
    Do(fight->UseMove(finisher));
    Pass();
    Pass();
    EXPECT_THAT(Pass(), testing::Contains("User wins"));
    EXPECT_EQ(fight->GetState().GetOutcomeTrigger(), OutcomeTrigger::finisher);
}

TEST_F(FightHoldsTest, GemsKickOutOfWhatTheTurnOfTheCoverHasCost) {
    StartWith(100);
    Do(fight->UseMove(finisher));
    EXPECT_EQ(Get("diva").hold.pinnedGemCount, 100);
    Get("diva").hold.pinnedGemCount =
        static_cast<int>(2 * Damage("diva", Blue, 2) * MiscParams::DamageMultiplierHighHealth());
    fight->GetFight().holds.IncreaseDamageWhilePinned(Get("diva"), 100);
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("diva struggles", "diva kicks out", "User"));
    EXPECT_EQ(Get("diva").increasedDamageWhilePinned, 0);
    EXPECT_EQ(Meter().GetCurrentNotchIndex(), 20);
}

TEST_F(FightHoldsTest, ADefensiveMoveFreesFromBothAndTheTurnGoesOn) {
    StartWith(100);
    Do(fight->UseMove(finisher));
    EXPECT_THAT(Do(fight->UseMove(kickOut)), ElementsAre("diva move", "diva kicks out", "diva +1"));
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("diva hits comet", "User"));

    HoldOn(CellAt(0, 6), CellAt(1, 6));
    EXPECT_THAT(Do(fight->UseMove(kickOut)), ElementsAre("diva move", "diva escapes", "diva +1"));
    EXPECT_TRUE(Board().GetModifiedGems(GemModifier::Submission).IsEmpty());
}

TEST_F(FightHoldsTest, AFinisherThatTakesTheLastHealthNeedsNoCount) {
    StartWith(99'999, {"diva", "lobster"});
    EXPECT_THAT(Do(fight->UseMove(finisher)), ElementsAre("comet move", "diva out by finisher", "lobster steps in"));
    EXPECT_EQ(Meter().GetCurrentNotchIndex(), 20);
}

TEST_F(FightHoldsTest, AHoldHurtsUntilItsGemsAreCleared) {
    StartWith(100);
    EXPECT_THAT(HoldOn(0, 1), ElementsAre("diva gripped", "Opponent held"));
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("diva squeezed", "diva escapes", "User"));
    EXPECT_EQ(Get("diva").MaxHP - Get("diva").HP, 100);
    EXPECT_EQ(Get("comet").HP, Get("comet").MaxHP);

    HoldOn(CellAt(0, 6), CellAt(1, 6));
    Get("diva").HP = 150;
    EXPECT_THAT(Pass(), ElementsAre("diva squeezed", "Opponent held"));
    EXPECT_THAT(Pass(), ElementsAre("diva squeezed", "diva out by submission", "User wins"));
}

TEST_F(FightHoldsTest, TheMarksThatAHoldLeavesBehindBelongToItsMove) {
    Cast({"comet"}, {"diva"});
    JsonObject script{{"a0", "GenericSubmission"}, {"b2", "1"}, {"b3", "1"}, {"b4", "None"}, {"b8", "1"}, {"b9", "1"}};
    script["b6"] = "Manual";
    script["b7"] = "Countdown";
    script["b10"] = "1";
    script["b11"] = "Effect_Bang";
    hold = AddMove("comet", script);
    Start();
    HoldOn(CellAt(0, 6), CellAt(1, 6));
    EXPECT_THAT(Pass(), testing::Contains(testing::StartsWith("diva -")));
}

TEST_F(FightHoldsTest, AWrestlerWhoCannotLoseSurvivesBlowsAndTheCount) {
    StartWith(99'999);
    Get("diva").cantLose = true;
    Do(fight->UseMove(finisher));
    EXPECT_EQ(Get("diva").HP, 1);
    Pass();
    Pass();
    EXPECT_THAT(Pass(), ElementsAre("diva struggles", "diva kicks out", "User"));
}

TEST_F(FightHoldsTest, MovesPushTheMeterUnlessSomethingHoldsIt) {
    StartWith(1);
    Do(fight->UseMove(push));
    EXPECT_EQ(Meter().GetNotchesLeftToPin(Opponent), 8);

    Meter().AddFreezeCounter(2);
    Do(fight->UseMove(finisher));
    EXPECT_THAT(Pass(), ElementsAre("User again"));
    Do(fight->UseMove(push));
    EXPECT_EQ(Meter().GetNotchesLeftToPin(Opponent), 8);
    Pass();
    Pass();

    Get("diva").cantBePinned = true;
    Do(fight->UseMove(push));
    EXPECT_EQ(Meter().GetNotchesLeftToPin(Opponent), 1);
    Get("diva").cantBePinned = false;
    EXPECT_THAT(Do(fight->UseMove(push)), ElementsAre("comet move", "diva covered", "Opponent pinned"));
}

TEST_F(FightHoldsTest, ASmallerMeterKeepsItsHandlesPlace) {
    StartWith(1);
    Meter().IncrementNotchIndex(10);
    Meter().SetNotchCount(21);
    EXPECT_EQ(Meter().GetCurrentNotchIndex(), 15);
    fight->GetFight().state.isInHealthCountdown = true;
    Meter().ForcePin(User);
    EXPECT_EQ(Meter().GetCurrentNotchIndex(), 15);
    Meter().SetNotchCount(0);
    EXPECT_EQ(Meter().GetNotchCount(), 41);
}

TEST_F(FightHoldsTest, TheHealthCountdownTurnsEveryGemIntoLootOnce) {
    StartWith(1);
    EXPECT_EQ(HealthCountdown::GetNotchesPerHealthBar(30), 3);
    EXPECT_EQ(HealthCountdown::GetNotchesPerHealthBar(0), 0);
    for (int gem = Board().GetCells().GetCount(); gem > 0; --gem)
        HealthCountdown::MakeLootGem(Board(), HealthCountdown::ChooseLootGem(Board()));
    EXPECT_EQ(HealthCountdown::ChooseLootGem(Board()), noCell);
    Do(fight->Tap(0));
    EXPECT_EQ(fight->GetState().teams.Get(User).lootGemCount, Board().GetCells().GetCount());
}

}  // namespace
