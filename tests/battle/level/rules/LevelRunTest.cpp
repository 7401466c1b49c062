/*
 * Plays small drawn boards as whole levels and checks the order of phases, the count of moves and
 * what powers, boosters, continues and the bonus stage do to them. Each test sets goals and power
 * first, because the fixture's Begin builds the run from them. Begin also clears the recorded
 * phases and changes, so an expected string starts with what the test itself does. Moves, powers
 * and boosters are then played until the game settles, except where a test looks at a moment in
 * between.
 */
#include "battle/board/tables/LevelData.h"
#include "battle/level/rules/BuyMoveBonusEntry.h"
#include "support/LogCapture.h"
#include "tests/battle/level/rules/LevelFixture.h"

namespace {

using enum LevelPhase;
using testing::ElementsAre;

// Each gem here has an equal neighbour, so six different pairs can be tapped. The first line is
// row 1, so A1 is red, A2 yellow and C1 blue.
const Picture pairs = {"RRBG", "YYBG", "KKPP"};

class TurnCycleTest : public LevelFixture {};

TEST_F(TurnCycleTest, TheLastMoveCanWinAndElseLoses) {
    // With one move and a goal of two reds, the pair at A1 meets the goal with the last move,
    // while the blue pair at C1 leaves it open. Either end refuses further input and boosters.
    for (const auto& [cell, expected] : {std::pair("A1", "PlayingMove Won "), {"C1", "PlayingMove OutOfMoves "}}) {
        AskFor("Red", 2, 1);
        Begin(pairs);
        Move(cell);
        EXPECT_EQ(phases, expected);
        EXPECT_FALSE(game->CanAcceptUserInput());
        EXPECT_FALSE(run->boosters.UsePowerup({.script = "Shuffle"}));
    }
}

TEST_F(TurnCycleTest, ABoardThatNoShuffleHelpsIsStuck) {
    // Once the red pair is gone, one blue, one green and one yellow gem are left, and no order of
    // these makes a pair.
    Begin({"...", "RR.", "BGY"});
    Move("A2");
    EXPECT_EQ(phases, "PlayingMove Stuck ");
}

TEST_F(TurnCycleTest, APowerOrABoosterCostsNoMoveAndBeginsNoTurn) {
    // White stays on the board throughout, so the goal cannot end the level. Two of the five moves
    // are spent before the power and the booster, which must leave the other three.
    AskFor("White", 1, 5);
    GivePower({{"PowerScript", "Scramble"}});
    Begin({"RRBG", "YYBG", "WWPP", "KK-#"});
    Move("A1");
    Move("A4");
    const GemType lineGem = BlockAt("C4")->GetGemType();
    phases.clear();

    EXPECT_TRUE(Fire());
    EXPECT_EQ(BlockAt("C4")->GetGemType(), lineGem) << "It turns once in every turn";
    UseBooster({.script = "Shuffle"}, "A4");
    EXPECT_EQ(phases, "UsingPower Turn ChoosingTarget UsingPowerup Turn ");
    EXPECT_EQ(run->GetMovesLeft(), 3);
    EXPECT_EQ(BlockAt("C4")->GetGemType(), lineGem);
}

TEST_F(TurnCycleTest, APowerThatMeetsTheLastGoalWinsOnceTheDuckHasLanded) {
    legend['D'] = {{"_objectprefab", "Block_RubberDuck"}};
    AskForObstacle("RubberDuck", 1);
    // The duck has two gems under it and the power may hit up to nine, so both go and the duck
    // drops to the bottom row. No Turn may appear between the power and the win.
    GivePower({{"PowerScript", "DamageRandomGemsUnderTarget"}, {"Param1", "9"}, {"Param3", "RubberDuck"}});
    Begin({"DBB", "RGY", "KYG"});
    Fire();
    EXPECT_EQ(phases, "UsingPower Won ");
}

TEST_F(TurnCycleTest, ThePowerNeedsItsChargeAndFiresOnceATurnUnlessABoosterCameBetween) {
    GivePower({{"PowerScript", "MultiplyScore"}, {"Param1", "2"}, {"Param2", "2"}});
    Begin(pairs);
    EXPECT_FALSE(run->power.CheckForPowerUsage());
    Move("A2");
    // The power costs 2 and yellow charges it, so the pair of yellows at A2 fills it exactly.
    EXPECT_EQ(run->power.powerChargedCount, 1);
    ASSERT_TRUE(run->power.CheckForPowerUsage());
    // The power is still running, as nothing has advanced the game since it was fired.
    EXPECT_EQ(game->Tap(At("C1")), PZGame::MoveResult::NotNow);
    game->RunToEnd();
    EXPECT_EQ(run->power.state.GetPowerCharge(), 0);

    // Fire fills the charge first, so a refusal here comes from the use earlier in this turn and
    // not from a lack of charge.
    EXPECT_FALSE(Fire());
    run->boosters.UsePowerup({.script = "Shuffle"});
    // Choosing no cell puts the booster back, and that must not open the way for a second use of
    // the power.
    run->boosters.ChooseTarget(noCell);
    EXPECT_FALSE(Fire()) << "A booster that was put back was not used";
    UseBooster({.script = "AddStarBoost", .params = {"1.5"}});
    EXPECT_TRUE(Fire());
    EXPECT_EQ(run->power.powerUseCount, 2);

    Move("C1");
    // Both uses of the power and the booster multiply: 2 * 2 * 1.5 = 6. One move later both uses
    // have run out and 1.5 is left.
    EXPECT_EQ(run->effects.GetScoreMultiplier(), 6);
    Move("D1");
    EXPECT_EQ(run->effects.GetScoreMultiplier(), 1.5f) << "The power lasts two turns, the booster the whole level";
}

TEST_F(TurnCycleTest, AnOperationThatFailsStillHandsTheTurnOn) {
    const LogCapture log;
    Begin(pairs);
    // The parameter is no number, so the operation fails and logs one error, but the phase must
    // still return to Turn or the level would hang.
    UseBooster({.script = "AddMoves", .params = {"many"}});
    EXPECT_EQ(phases, "UsingPowerup Turn ");
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(TurnCycleTest, TwoPowerGemsBetweenTwoChancesToMoveAreACombo) {
    Begin({"-R|G", "YYBG", "KK-P", "WWPB"});
    // The line gem at A1 sweeps its row and sets off the one at C1, which counts as one combo. The
    // white pair at A4 is a plain move and adds none.
    Move("A1");
    EXPECT_EQ(run->turns.GetPowerComboTally(), 1);
    Move("A4");
    EXPECT_EQ(run->turns.GetPowerComboTally(), 1);
}

TEST_F(TurnCycleTest, ARunThatIsStoppedOrThrownAwayDuringAPowerDoesNothingMore) {
    GivePower({{"PowerScript", "DamageRows"}, {"Param1", "-1"}});
    // The first pass stops the run half a second into the power, before a gem is hit, so the board
    // must stay as drawn. The second leaves the power unfinished, and the run is thrown away with
    // the fixture.
    for (const bool isStopped : {true, false}) {
        Begin(pairs, {.startsCharged = true});
        run->power.CheckForPowerUsage();
        game->Advance(0.5);
        if (!isStopped) continue;
        run->Stop();
        game->RunToEnd();
        EXPECT_EQ(phases, "UsingPower Stopped ");
        EXPECT_EQ(Draw(), pairs);
    }
}

class LevelRunTest : public LevelFixture {};

TEST_F(LevelRunTest, AContinueGivesMovesAndItsGemsAndHandsTheTurnOnOnce) {
    AskFor("White", 1, 1);
    Begin({"RRGG", "BBBB", "BBBB"});
    // The first turn is still open, so this call is ignored and not counted. The two later ones
    // come after the moves have run out.
    run->ContinueGame(5, {});
    EXPECT_EQ(run->GetContinues(), 0) << "There is nothing to continue yet";
    Move("A1");
    run->ContinueGame(1, {});
    game->RunToEnd();
    Move("C1");
    phases.clear();

    run->ContinueGame(5, {{{BasicDropItem::Rocket, 2}, {BasicDropItem::Magnet, 1}}});
    game->RunToEnd();
    EXPECT_EQ(phases, "DroppingBonuses Turn ");
    EXPECT_EQ(run->GetMovesLeft(), 5);
    EXPECT_EQ(run->GetContinues(), 2);
    // A rocket can lie either way, so both signs are counted together.
    EXPECT_EQ(Count('|') + Count('-'), 2);
    EXPECT_EQ(Count('b'), 1);
}

TEST_F(LevelRunTest, AWonLevelCanBePlayedOnUntilTheMovesAreSpent) {
    AskFor("Red", 2, 4);
    Begin({"RRGG", "BBBB", "BBBB"});
    Move("A1");
    run->bonusStage.Start();
    game->RunToEnd();
    ASSERT_EQ(run->GetPhase(), LevelPhase::Finished);
    phases.clear();

    run->ContinueGame(1, {});
    game->RunToEnd();
    EXPECT_EQ(run->GetMovesShown(), 1);
    game->PlayMove(game->GetPossibleMoves().front());
    game->RunToEnd();
    // The red goal has long been met, but a level that is played on ends when its moves are spent
    // and is not won again.
    EXPECT_EQ(phases, "DroppingBonuses Turn PlayingMove OutOfMoves ");
}

TEST_F(LevelRunTest, MovesCanBeTakenAwayButNeverTheLast) {
    AskFor("White", 1, 2);
    Begin(pairs);
    run->AddExtraMoves(-5);
    EXPECT_EQ(run->GetMovesLeft(), 1);
}

TEST_F(LevelRunTest, BoostsActBeforeTheFirstTurn) {
    AskFor("White", 1, 10);
    GivePower({{"PowerScript", "Scramble"}, {"Cost", 20}});
    const LogCapture log;
    // Moves go from 10 to 13, and the full charge of 20 drops by 7, also to 13. Of twelve reds,
    // two become area gems and one a color clear, which leaves nine. The entries that cannot be
    // carried out must not keep the others from acting.
    Begin({"RRRR", "RRRR", "RRRR"}, {.boosters = {{.script = "AddMoves", .params = {"3"}},
                                                  {.script = "DestroyRow"},
                                                  {.script = "Unknown"},
                                                  {.script = "AddPowerBoost", .params = {"20", "-1", "-7"}}},
                                     .startsCharged = true,
                                     .winStreakGems = "Power_ClearArea:2,Power_Unknown,Power_ClearColor"});
    EXPECT_EQ(run->GetPhase(), Turn);
    EXPECT_EQ(run->GetMovesLeft(), 13);
    EXPECT_EQ(run->power.state.GetPowerCharge(), 13);
    EXPECT_THAT((std::array{Count('R'), Count('*'), Count('r')}), ElementsAre(9, 2, 1));
    EXPECT_TRUE(run->IsStreakBonusApplied());

    // Three power gems are asked for and the board holds two gems, so the bonus does not count as
    // applied.
    Begin({"...", "...", "RR."}, {.winStreakGems = "Power_ClearArea:3"});
    EXPECT_FALSE(run->IsStreakBonusApplied());
}

TEST_F(LevelRunTest, StarsAreCountedByTheBoardsThresholdsOrElseByTheRows) {
    Begin(pairs);
    // Without a level row or thresholds on the board, no score earns a star.
    Board().AddScore(50'000);
    EXPECT_EQ(run->GetStarsToReward(), 0);

    LevelData level;
    level.StarScores = {100, 200, 300};
    setup.level = &level;
    Begin(pairs);
    Board().AddScore(200);
    // A score that equals a threshold reaches it: 200 earns the second star.
    EXPECT_EQ(run->GetStarsToReward(), 2);

    keys = {{"useOverrideStarScores", true},
            {"overrideStarScores0", 1},
            {"overrideStarScores1", 2},
            {"overrideStarScores2", 3}};
    Begin(pairs);
    Board().AddScore(200);
    // The board's thresholds of 1, 2 and 3 go before the row's, by which the same score would earn
    // two stars.
    EXPECT_EQ(run->GetStarsToReward(), 3);
}

class BonusStageTest : public LevelFixture {
protected:
    BonusStageTest() { Spawn({"Block_Red", "Block_Blue", "Block_Green"}); }

    /// Wins with the first move on a board that refills.
    void Win(int movesLeft) {
        // The winning move is spent as well, so one more is given than shall be left. A negative
        // number becomes -1, which sets no limit.
        AskFor("White", 2, movesLeft < 0 ? -1 : movesLeft + 1);
        Begin({"WW....", "......", "......", "......", "-....."});
        Move("A1");
        changes.clear();
        run->bonusStage.Start();
    }
};

TEST_F(BonusStageTest, EveryMoveThatIsLeftBecomesAPowerGem) {
    Win(22);
    game->RunToEnd();
    EXPECT_EQ(phases, "PlayingMove Won BonusStage Finished ");
    EXPECT_EQ(run->GetMovesShown(), 0);
    EXPECT_EQ(run->GetMovesLeft(), 22) << "The report names the moves that were left";
    EXPECT_TRUE(Board().GetPowerGems().IsEmpty());
    // Only the two whites of the winning move are tallied. What the bonus stage destroys is left
    // out.
    EXPECT_EQ(game->GetBlastTallies().GetBlastedBlockInfo(), (std::map<std::string, int>{{"White", 2}}));

    std::string made;
    for (const BoardChange& trail : GetChanges(BoardChange::Kind::Trail)) {
        const GemType type = trail.look.gemType;
        // Trails that start at a cell are passed over. The rest show a repeating order: every
        // fifth gem is an area gem, except that the twentieth is a color clear.
        if (trail.from == noCell) made += IsLineGem(type) ? '-' : IsColorClearGem(type) ? 'c' : '*';
    }
    EXPECT_EQ(made, "----*----*----*----c--");
}

TEST_F(BonusStageTest, MoreMovesThanGemsTakeSeveralPasses) {
    // The board has 30 cells, so 70 power gems need at least three passes.
    Win(70);
    game->RunToEnd();
    EXPECT_EQ(run->GetPhase(), Finished);
    EXPECT_EQ(run->bonusStage.GetUsedMoves(), 70);
}

TEST_F(BonusStageTest, WithoutMovesLeftThePowerGemsOnTheBoardStillGoOff) {
    for (const int movesLeft : {0, -1}) {
        Win(movesLeft);
        game->RunToEnd();
        EXPECT_EQ(run->GetPhase(), Finished);
        // The line gem drawn at A5 is the only power gem, so exactly one goes off.
        EXPECT_EQ(GetChanges(BoardChange::Kind::PowerFired).size(), 1u);
        EXPECT_EQ(run->GetMovesShown(), movesLeft);
    }
}

TEST_F(BonusStageTest, SkippingEndsAtOnceWithTheSameBoard) {
    Win(8);
    while (run->GetPhase() != Finished) game->Advance(1. / 60);
    const Picture watched = Draw();
    const int destroyed = Board().tallies.destroyed.Get(GemType::None);

    Win(8);
    game->Advance(0.45);
    run->bonusStage.Skip();
    // Nothing is advanced after Skip, so it must finish the stage within the call. The seed is the
    // same in both games, which makes the boards comparable.
    EXPECT_EQ(run->GetPhase(), Finished);
    EXPECT_TRUE(game->ForceSilent);
    EXPECT_EQ(Draw(), watched);
    EXPECT_EQ(Board().tallies.destroyed.Get(GemType::None), destroyed);
}

}  // namespace
