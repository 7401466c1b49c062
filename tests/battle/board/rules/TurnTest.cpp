#include "battle/board/rules/flow/BoardShuffler.h"
#include "support/BoardFixture.h"

namespace {

using Kind = BoardChange::Kind;
using State = PZGame::PuzzleState;
using enum PZGame::MoveResult;
using testing::ElementsAre;

class TurnTest : public BoardFixture {};

class SwapTest : public BoardFixture {
protected:
    SwapTest() { options.gameMode = GameMode::Swap2ToMatch3; }
};

TEST_F(TurnTest, ABoardWithoutAMoveIsShuffledAndKeepsItsTurn) {
    legend['n'] = {{"_objectprefab", "Block_Blue"}, {"_prefab", "Test_Net"}};
    for (options.seed = 0; options.seed < 20; ++options.seed) {
        Start({"RnG", "YPK", "WnR"});
        BeginTurn();
        EXPECT_EQ(game->Tap(At("A1")), NotNow);
        game->RunToEnd();
        EXPECT_EQ(GetChanges(Kind::ShuffleAnnounced).size(), 1u);
        ASSERT_EQ(game->GetPossibleMoves().size(), 1u);
        EXPECT_EQ(game->GetPossibleMoves()[0].cells, Board().GetCellsOf(GemType::Red));
        EXPECT_EQ(std::pair(game->GetPuzzleState(), game->GetTurnCount()), std::pair(State::Play, 0));
    }
}

TEST_F(TurnTest, ABoardThatNoShuffleHelpsIsStuck) {
    Start({"R..", "YPK", "WBG"});
    BeginTurn();
    game->RunToEnd();
    EXPECT_EQ(game->GetEnding(), PZGame::Ending::Stuck);
    EXPECT_TRUE(game->IsSettled());
}

TEST_F(TurnTest, ABoardCanBeLeftWithoutAMoveOnPurpose) {
    legend['X'] = {{"_objectprefab", "Test_Box"}};
    Start({"RR*", "Y#K", "WXG"});
    BoardShuffler::MakeNoPotentialMatches(*game);
    EXPECT_THAT(Draw(), ElementsAre("RYB", "Y#R", "BXY"));
    EXPECT_TRUE(game->GetPossibleMoves().empty());
}

TEST_F(TurnTest, AReshuffleReplacesOnlyTheColoredGems) {
    Spawn({"Block_White"});
    Start({"RB*", "YPK", "W-G"});
    game->Reshuffle();
    game->RunToEnd();
    EXPECT_THAT(Draw(), ElementsAre("WW*", "WWW", "W-W"));
}

TEST_F(TurnTest, NothingFallsWhileATokenIsHeldAndAResetVoidsIt) {
    Start({"BGY", "RRY", "GBP"});
    BeginTurn();
    game->Tap(At("A2"));
    BoardToken token = game->TakeToken();
    game->RunToEnd();
    EXPECT_THAT(Draw(), ElementsAre("BGY", "..Y", "GBP"));
    EXPECT_THROW(game->CopyForLookAhead(1), std::runtime_error);

    game->Shuffle(false);
    const BoardToken newer = game->TakeToken();
    token.Release();
    game->RunToEnd();
    EXPECT_FALSE(game->IsReady()) << "the void token must not release the newer one";
    game = nullptr;
}

TEST_F(TurnTest, AHolderWaitsOnlyForThoseThatCameAfterIt) {
    Start({"BGY", "RRY", "GBP"});
    const BoardToken first = game->TakeToken();
    const BoardToken second = game->TakeToken();
    BoardToken third = game->TakeToken();
    EXPECT_FALSE(second.IsNewest());
    third.Release();
    EXPECT_TRUE(second.IsNewest());
    EXPECT_FALSE(first.IsNewest());
}

TEST_F(TurnTest, ALoneBoardStopsAtItsGoalOrItsLastMove) {
    options.hooks = nullptr;
    keys = {{"maxMoves", 2}, {"useGoals", true}, {"goalCount", 1}, {"goal0_gemType", "Red"}, {"goal0_gemCount", 2}};
    const Picture picture = {"BBY", "GGY", "RRP"};
    Start(picture);
    Tap("A1");
    EXPECT_EQ(std::pair(game->GetEnding(), game->GetMovesLeft()), std::pair(PZGame::Ending::Open, 1));
    Tap("A3");
    EXPECT_EQ(game->GetEnding(), PZGame::Ending::Won);

    Start(picture);
    Tap("A1");
    Tap("A2");
    EXPECT_EQ(game->GetEnding(), PZGame::Ending::OutOfMoves);
    EXPECT_EQ(game->Tap(At("A3")), NotNow);
    game->AddExtraMoves(1);
    EXPECT_EQ(Tap("A3"), Played);
}

TEST_F(SwapTest, LinesCascadeWithinOneTurn) {
    Start({"G..",  //
           "RKP",  //
           "RYB",  //
           "BGG",  //
           "RPY"});
    EXPECT_EQ(Swap("A5", "A4"), Played);
    EXPECT_THAT(Draw(), ElementsAre("...", "...", ".KP", ".YB", "BPY"));
    ASSERT_EQ(game->GetMatchList().size(), 2u);
    EXPECT_EQ(game->GetMatchList()[1]->cascadeLevel, 1);
    EXPECT_GE(GetChanges(Kind::Matched)[1].time, GetChanges(Kind::Fell)[0].endTime);
    EXPECT_EQ(game->GetTurnCount(), 1);
}

TEST_F(SwapTest, ASwapWithoutAMatchGoesThereAndBack) {
    const Picture picture = {"RBG", "BRR", "GYP"};
    Start(picture);
    EXPECT_EQ(Swap("B3", "C3"), NoMatch);
    EXPECT_EQ(GetChanges(Kind::Moved).size(), 4u);
    EXPECT_EQ(Draw(), picture);
    EXPECT_EQ(std::pair(game->GetPuzzleState(), game->GetTurnCount()), std::pair(State::Play, 0));
    EXPECT_EQ(Swap("A1", "B2"), Refused);
    EXPECT_EQ(Swap("A1", "A2"), Played);
}

TEST_F(SwapTest, CrossingLinesAreOneMatchAndParallelOnesTwo) {
    Start({"RBG", "RGB", "BRR", "RYP"});
    Swap("A4", "A3");
    EXPECT_EQ(game->GetMatchList()[0]->origMatchCount, 5);

    Start({"BRR", "RBB", "GYP"});
    Swap("A1", "A2");
    EXPECT_EQ(game->GetMatchList().size(), 2u);
}

TEST_F(SwapTest, ScriptedGemsFollowTheirSwap) {
    Spawn({"Block_White"});
    Start({"BRR", "RGB", "GYP"});
    game->GetScript().QueueForcedGemsAfterMove({0, 0, At("A1"), At("A2"), true, {GemType::Black, GemType::Yellow}});
    Swap("A2", "A1");
    EXPECT_EQ(Draw()[0], "KYW");
}

TEST_F(SwapTest, ASpawnerOfOneColorDoesNotCascadeForEver) {
    Spawn({"Block_White"});
    Start({"BRR", "RGB", "GYP"});
    Swap("A2", "A1");
    EXPECT_TRUE(game->IsReady());

    Start({"...", "...", "..."});
    BeginTurn();
    game->Advance(600);
    EXPECT_EQ(game->GetEnding(), PZGame::Ending::Stuck);
}

}  // namespace
