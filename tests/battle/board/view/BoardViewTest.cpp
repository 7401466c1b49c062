/*
 * Drives the board view with taps, drags and waits, and checks how moves are shown and which
 * touches count as moves. The rules are ahead of the picture while pieces burst and fall, so tests
 * either look during the animation or wait until it has settled. The turn count is the usual proof
 * that a touch did or did not become a move. The last two tests check FindDifference, which names
 * the first mismatch between view and rules, and then use it on the demo levels.
 */
#include "battle/board/view/BoardView.h"

#include "battle/board/view/BoardInput.h"
#include "battle/board/view/BoardViewFixture.h"
#include "battle/level/LevelBoards.h"
#include "battle/level/rules/LevelRun.h"
#include "core/tables/ContentFolder.h"
#include "engine/canvas/Image.h"

using testing::ElementsAre;

namespace {

using BoardViewTest = BoardViewFixture;

TEST_F(BoardViewTest, AGroupBurstsOutwardsFromTheFinger) {
    Show({"BBYG", "GYGY", "RRRR"});
    std::vector<CellIndex> bursts;
    // A set keeps each frame number once, so a size of 4 proves that no two pieces of the group
    // burst in the same frame.
    std::set<uint64_t> frames;
    view->shown.Connect(this, [&](const BoardChange& change) {
        if (change.kind != BoardChange::Kind::Destroyed) return;
        bursts.push_back(change.from);
        frames.insert(World::GetClock().GetFrame());
    });
    Play("tap-cell D3");
    EXPECT_EQ(view->FindBlockViewAt(At("A3")), nullptr) << "the tap is played in the frame of its release";
    Play("wait settled");
    EXPECT_THAT(bursts, ElementsAre(At("D3"), At("C3"), At("B3"), At("A3")));
    EXPECT_EQ(frames.size(), 4);
}

TEST_F(BoardViewTest, AFastPieceNeverRunsIntoASlowOneBelowIt) {
    Show({"BYY", "RGB", "RBG", "RGB", "RBG", "GYB", "PGY", "PBG"});
    const Ref<BlockView> fast = ViewAt("A1");
    const Ref<BlockView> slow = ViewAt("A6");
    // The first tap clears A2 to A5 and A1 starts to fall. A quarter of a second later A7 and A8
    // burst, so the piece from A6 sets off from rest below one that is already moving.
    Play("tap-cell A3 \n wait 0.25 \n tap-cell A8 now");
    while (!view->IsSettled()) {
        robot.RunFrame();
        // Places are measured in cells. The gap may never be less than one cell, apart from
        // rounding.
        ASSERT_GE(slow->GetPlace().y - fast->GetPlace().y, 0.999f);
    }
    // A1 falls four rows for the first group and two for the second, from row 0 to row 6.
    EXPECT_EQ(fast->GetPlace(), Vec2(0, 6));
}

TEST_F(BoardViewTest, AHastyTapWaitsForTheBoardUnlessItsPieceMovesAway) {
    const Picture picture{"GGYP", "YBPY", "RRBB"};
    Show(picture);
    // The first tap empties only columns A and B, so the piece in D3 stays where it was and the
    // early tap still counts.
    Play("tap-cell A3 \n tap-cell D3 now \n wait 1");
    EXPECT_EQ(GetTurnCount(), 2);

    Show(picture);
    // Here A1 stands above the group that bursts. Its piece falls away from under the finger, and
    // the second tap is dropped.
    Play("tap-cell A3 \n tap-cell A1 now \n wait 1");
    EXPECT_EQ(GetTurnCount(), 1);
}

TEST_F(BoardViewTest, AFingerThatSlipsStillTapsButOneThatLeavesTheCellDoesNot) {
    Show({"GGY", "RRB", "YBY"});
    Play("drag Board by -70 0 \n wait 0.5");
    EXPECT_EQ(GetTurnCount(), 0);
    Play("drag Board by -25 0 \n wait 0.5");
    EXPECT_EQ(GetTurnCount(), 1);
}

TEST_F(BoardViewTest, ADragSwapsAndOnlyALineCostsAMove) {
    options.gameMode = GameMode::Swap2ToMatch3;
    Show({"GYGG", "YBRY", "RRBP"});
    const Ref<BlockView> dragged = ViewAt("A2");
    // The swap puts yellow under yellow in column B, which makes two and not three. The piece must
    // therefore set off to the right and then come home without a move being counted.
    Play("tap-cell A3 \n swap-cells A2 B2 \n frames 2");
    EXPECT_GT(dragged->GetPlace().x, 0);
    Play("wait settled");
    EXPECT_EQ(dragged->GetPlace(), Vec2(0, 1));
    EXPECT_EQ(GetTurnCount(), 0);

    // Swapping C2 and C3 brings the third red into the bottom row, which makes a line.
    Play("swap-cells C2 C3 \n wait settled");
    EXPECT_EQ(GetTurnCount(), 1);
}

TEST_F(BoardViewTest, TwoTapsOnNeighborsSwapThem) {
    options.gameMode = GameMode::Swap2ToMatch3;
    Show({"GYGG", "YBRY", "RRBP"});
    // A1 is no neighbor of C2, so it ends that choice instead of swapping. The second of the two
    // taps on C2 in a row lets it go again, and C3 is left as the chosen cell. Had C2 still been
    // chosen, C3 would have swapped with it and made the red line.
    Play("tap-cell C2 \n tap-cell A1 \n tap-cell C2 \n tap-cell C2 \n tap-cell C3 \n wait settled");
    EXPECT_EQ(GetTurnCount(), 0);
    Play("tap-cell C2 \n wait settled");
    EXPECT_EQ(GetTurnCount(), 1);
}

TEST_F(BoardViewTest, AFingerMakesNoMoveWhileTheBattleAcceptsNone) {
    struct : BattleHooks {
        bool CanAcceptUserInput() const override { return accepts; }
        bool accepts = false;
    } static battle;
    options.hooks = &battle;
    Show({"GGY", "RRB", "YBY"});
    Play("tap-cell A2 \n wait 1");
    battle.accepts = true;
    // The refused tap must be forgotten, not kept until the battle accepts moves again.
    Play("wait 0.5");
    EXPECT_EQ(GetTurnCount(), 0);
    Play("tap-cell A2 \n wait 0.5");
    EXPECT_EQ(GetTurnCount(), 1);
}

TEST_F(BoardViewTest, AChosenCellGoesToWhoAskedAndMakesNoMove) {
    Show({"GGY", "RRB", "YBY"});
    std::vector<CellIndex> chosen;
    const Callback<CellIndex> choose(this, [&](CellIndex cell) { chosen.push_back(cell); });
    view->GetComponent<BoardInput>()->SelectGridCell({.chosen = choose});
    Play("tap-cell A2 \n wait 0.5");
    EXPECT_EQ(GetTurnCount(), 0);

    view->GetComponent<BoardInput>()->SelectGridCell({.chosen = choose});
    // A new game ends the open choice: the callback gets noCell, and the next tap is an ordinary
    // move.
    Show({"GGY", "RRB", "YBY"});
    Play("tap-cell A2 \n wait 0.5");
    EXPECT_EQ(GetTurnCount(), 1);
    EXPECT_THAT(chosen, ElementsAre(At("A2"), noCell));
}

TEST_F(BoardViewTest, GroupsWearThePowerGemThatTheyWouldMake) {
    Show({"YYYYPKWKW", "RRRRRKWPK", "BBBBBBBWP", "GGGGGGGGG"});
    const auto getPicture = [&](std::string_view cell) {
        return ViewAt(cell).GetObject().FindByName("image")->GetComponent<Image>()->GetSprite()->GetName();
    };
    Play("frames 2");
    // The groups have 4, 5, 7 and 9 gems. Four keep the plain picture, and each of the larger
    // sizes shows a different power gem.
    EXPECT_EQ(getPicture("A1"), "gems/yellow");
    EXPECT_EQ(getPicture("E2"), "gems/red#belt");
    EXPECT_EQ(getPicture("A3"), "gems/blue#bell");
    EXPECT_EQ(getPicture("I4"), "gems/green#ball");

    Play("tap-cell A3 \n wait settled \n frames 2");
    // The power gem stays in A3 while columns B to G drop by one. The red in A2 is cut off from
    // the four now in B3 to E3, and four are too few for a belt.
    EXPECT_EQ(getPicture("E3"), "gems/red") << "the power gem has split the red row";
}

TEST_F(BoardViewTest, OnlyAMoveHopsAndOnlyAfterIdleSeconds) {
    Show({"GBY", "RRB", "YBY"});
    // A1 is in no group, but the tap still restarts the idle time. At 4.5 seconds after it nothing
    // hops, and at 5.2 the only possible move does.
    Play("wait 3 \n tap-cell A1 \n wait 4.5");
    EXPECT_FALSE(ViewAt("A2").IsGesturing(view->GetGame().GetTime()));
    Play("wait 0.7");
    EXPECT_TRUE(ViewAt("A2").IsGesturing(view->GetGame().GetTime()));
    EXPECT_FALSE(ViewAt("A1").IsGesturing(view->GetGame().GetTime()));

    // While a booster is aimed, a hop would draw the finger to the wrong place.
    view->GetComponent<BoardInput>()->SelectGridCell({.chosen = Callback<CellIndex>(this, [](CellIndex) {})});
    Play("wait 5.4");
    EXPECT_FALSE(ViewAt("A2").IsGesturing(view->GetGame().GetTime()));
}

TEST_F(BoardViewTest, APictureThatDiffersIsFound) {
    Show({"GGY", "RRB", "YBY"});
    EXPECT_EQ(view->FindDifference(), "");
    ViewAt("C2").SetLook(ViewAt("A1").GetLook());
    EXPECT_EQ(view->FindDifference(), "the piece in C2");
}

TEST_F(BoardViewTest, EveryDemoBoardEndsAsItsPictureEvenWithSlowFrames) {
    // More than five times the usual frame, so that several steps of an animation can fall into
    // one frame.
    frameTime = 0.09;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder::Demo().GetRoot() / "levels")) {
        if (file.path().extension() != ".json") continue;
        SCOPED_TRACE(file.path().stem().string());
        const auto level = LevelBoardDef::LoadFromFile(file.path(), LevelBoards::GetContent());
        const auto run = std::make_shared<LevelRun>(LevelSetup{.board = level, .seed = 1});
        // The view takes the game before the run begins, so it sees the changes from the first one
        // on.
        view->Show(run->ShareGame());
        Play("wait settled");
        run->Begin();
        Play("play-moves 6 \n wait settled within 60");
        EXPECT_EQ(view->FindDifference(), "");
    }
}

}  // namespace
