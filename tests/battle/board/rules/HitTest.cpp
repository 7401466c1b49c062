#include "support/BoardFixture.h"

namespace {

using Kind = BoardChange::Kind;
using testing::ElementsAre;

class HitTest : public BoardFixture {
protected:
    HitTest() {
        legend['X'] = {{"_objectprefab", "Test_Box"}, {"_Block_startingCounter", 3}};
        legend['S'] = {{"_objectprefab", "Test_Slab"}};
        legend['D'] = {{"_objectprefab", "Test_Duck"}};
        legend['T'] = {{"_objectprefab", "Test_Post"}};
        legend['n'] = {{"_objectprefab", "Block_Red"}, {"_prefab", "Test_Net"}};
        legend['m'] = {{"_objectprefab", "Block_Red"}, {"_prefab", "Test_Mat"}, {"_startingCounter", 2}};
    }
};

TEST_F(HitTest, OneMatchHitsABoxOnceAndAPostWithEveryGem) {
    Start({"RRRR", "XRTR", "BGYP"});
    Tap("A1");
    EXPECT_EQ(BlockAt("A2")->counter, 2);
    EXPECT_EQ(Board().tallies.destroyed.Get(GemType::Obstacle, ObstacleType::Tower), 3);
    EXPECT_TRUE(BlockAt("C2")->IsInPlay());
    EXPECT_EQ(BlockAt("A2")->GetTemplate().GetPicture(BlockAt("A2")->GetLook()), "box-2-none-idle");
}

TEST_F(HitTest, AnObstacleCannotBeTapped) {
    Start({"RRB", "XXB", "BGY"});
    EXPECT_EQ(Tap("A2"), PZGame::MoveResult::Refused);
    EXPECT_EQ(GetChanges(Kind::Shaken).size(), 1u);
}

TEST_F(HitTest, ALineHitsALargePieceOnceAndItFallsOnlyWithBothColumns) {
    Start({"-S.B",  //
           "G..Y",  //
           "RRBG",  //
           "YGBP"});
    Tap("A1");
    EXPECT_EQ(BlockAt("C2")->counter, 4);
    Tap("A3");
    EXPECT_THAT(Draw(), ElementsAre(".SS.", ".SSY", "G.BG", "YGBP"));
    Tap("C3");
    EXPECT_THAT(Draw(), ElementsAre("....", ".SSY", "GSSG", "YG.P"));
}

TEST_F(HitTest, APieceIsCollectedOnceItHasLandedAtTheBottom) {
    Start({"BDG", "YRB", "GRY"});
    Tap("B3");
    EXPECT_THAT(Draw(), ElementsAre("B.G", "Y.B", "G.Y"));
    const BoardChange collected = GetChanges(Kind::Destroyed).back();
    EXPECT_EQ(collected.cause, DestroyType::ReachedBottom);
    EXPECT_EQ(collected.time, GetChanges(Kind::Fell).back().endTime);
    EXPECT_EQ(game->GetTurnCount(), 1);
}

TEST_F(HitTest, AColumnOfNothingButSuchPiecesLetsTheTurnEnd) {
    Spawn({"Test_Duck"});
    Start({"BRY", "YRB", "GRY"});
    BeginTurn();
    game->Tap(At("B3"));
    game->Advance(600);
    EXPECT_EQ(game->GetTurnCount(), 1);
}

TEST_F(HitTest, ATileHoldsItsGemAndTakesTheBlowInItsPlace) {
    Start({"RnY", "GBY", "GBP", "-KW"});
    EXPECT_EQ(Tap("A1"), PZGame::MoveResult::NoMatch);
    Tap("A4");
    EXPECT_THAT(Draw(), ElementsAre(".R.", "R.Y", "GBY", "GBP"));

    Start({"-nY", "GBY", "GBP"});
    Tap("A1");
    EXPECT_THAT(Draw(), ElementsAre(".R.", "GBY", "GBP"));
    EXPECT_EQ(Board().GetTile(At("B1")), nullptr);
    EXPECT_EQ(Board().tallies.GetDestroyedTileCount("Test_Net"), 1);
}

TEST_F(HitTest, ATileUnderGemsWearsWithEachThatIsDestroyedOnIt) {
    Start({"BBY", "RmG", "PKW"});
    Tap("A2");
    EXPECT_EQ(Board().GetTile(At("B2"))->GetCounter(), 1);
    Tap("A2");
    EXPECT_EQ(GetChanges(Kind::TileDestroyed).size(), 1u);
}

TEST_F(HitTest, NewPiecesComeThroughGapsButNotPastWalls) {
    Spawn({"Block_White"});
    Start({"_#BY",  //
           "G.XB",  //
           "_GGY",  //
           "RRRR"});
    Tap("A4");
    EXPECT_THAT(Draw(), ElementsAre("_#BW", "W.XY", "_..B", "GGGY"));
}

TEST_F(HitTest, WithDiagonalFallsPiecesSlideUnderWhatBlocks) {
    options.allowDiagonalDropping = true;
    Spawn({"Block_White"});
    Start({"BTY", "GRK", "PRB"});
    Tap("B3");
    EXPECT_THAT(Draw(), ElementsAre("WTW", "BYK", "PGB"));
}

TEST_F(HitTest, WithDiagonalFallsAColumnSpillsIntoAHoleBeforeTheColumnRightOfItFalls) {
    options.allowDiagonalDropping = true;
    Start({"BYK", "GRP", "WRB"});
    Tap("B3");
    EXPECT_THAT(Draw(), ElementsAre("..K", "BYP", "WGB"));
}

TEST_F(HitTest, TheBoardKnowsWhereABlowWouldHurt) {
    Start({"DRB", "nmG", "XYP"});
    EXPECT_EQ(Board().GetDestroyableBlocks(DestroyType::LineOrAreaClear), Board().GetCells() - CellSet::Of(At("A1")));
    EXPECT_EQ(Board().GetDestroyableTiles(DestroyType::LineOrAreaClear), CellSet::Of(At("A2")));
}

}  // namespace
