#include "support/BoardFixture.h"

namespace {

using Kind = BoardChange::Kind;
using enum PZGame::MoveResult;
using testing::AnyOf;
using testing::ElementsAre;

class TapTest : public BoardFixture {};

TEST_F(TapTest, AGroupBurstsFromTheFingerAndTheRestFalls) {
    Start({"BGY",  //
           "RRY",  //
           "GRR"});
    EXPECT_EQ(Tap("C3"), Played);
    EXPECT_THAT(Draw(), ElementsAre("...", "B.Y", "GGY"));
    EXPECT_EQ(game->GetTurnCount(), 1);

    std::vector<CellIndex> order;
    for (const BoardChange& change : GetChanges(Kind::Destroyed)) order.push_back(change.from);
    EXPECT_THAT(order, ElementsAre(At("C3"), At("B3"), At("B2"), At("A2")));
}

TEST_F(TapTest, ALoneGemShakesAndCostsNoTurn) {
    Start({"BGY", "RBY", "GRB"});
    EXPECT_EQ(Tap("A1"), NoMatch);
    EXPECT_EQ(GetChanges(Kind::Shaken).size(), 1u);
    EXPECT_EQ(game->GetTurnCount(), 0);
    EXPECT_EQ(game->Tap(noCell), NoMatch);
}

TEST_F(TapTest, AMatchKeepsTheOrderOfItsRuns) {
    Start({"RRR", "RBR", "RGY"});
    Tap("A3");
    std::vector<CellIndex> order;
    for (const auto& gem : game->GetMatchList()[0]->GetGems()) order.push_back(gem.cell);
    EXPECT_THAT(order, ElementsAre(At("A1"), At("B1"), At("C1"), At("C2"), At("A2"), At("A3")));
}

TEST_F(TapTest, TheSizeOfAGroupDecidesItsPowerGem) {
    const std::vector<std::pair<int, std::string>> cases = {{4, "."}, {5, "|-"}, {6, "|-"},
                                                            {7, "*"}, {8, "*"},  {9, "r"}};
    for (const auto& [size, signs] : cases) {
        Start({".........", ".........", std::string(size, 'R') + std::string(9 - size, '.')});
        Tap("B3");
        EXPECT_NE(signs.find(Draw()[2][1]), std::string::npos) << size;
        EXPECT_EQ(Board().GetHomeCells().GetCount(), size > 4) << size;
    }
}

TEST_F(TapTest, ARainbowJoinsTheGroupThatStartsFirst) {
    Start({"YGY", "R?B", "PKP"});
    Tap("B2");
    EXPECT_THAT(Draw(), ElementsAre("Y.Y", "R.B", "PKP"));
}

TEST_F(TapTest, TheNextTurnBeginsWhilePiecesFallButTheyCannotBeTapped) {
    Start({"BBG", "RRG", "RRY"});
    BeginTurn();
    game->Tap(At("A3"));
    EXPECT_EQ(game->Tap(At("C1")), NotNow);
    game->Advance(game->GetTimes().pop + 0.01);
    BeginTurn();
    EXPECT_EQ(game->Tap(At("A3")), NotNow);
    EXPECT_EQ(game->Tap(At("C1")), Played);
}

TEST_F(TapTest, PiecesLandWhenGravitySaysAndNewOnesQueueAboveTheBoard) {
    Spawn({"Block_Green"});
    Start({"BYB", "RBY", "RYB"});
    Tap("A3");
    const BoardChange fall = GetChanges(Kind::Fell).at(0);
    EXPECT_NEAR(fall.endTime - fall.time, std::sqrt(2 * 128 / 2800.), 0.002);
    const auto entries = GetChanges(Kind::Entered);
    ASSERT_EQ(entries.size(), 2u);
    EXPECT_EQ(std::pair(entries[0].to, entries[0].startRow), std::pair(At("A2"), -1.f));
    EXPECT_EQ(std::pair(entries[1].to, entries[1].startRow), std::pair(At("A1"), -2.f));
}

TEST_F(TapTest, AForcedMoveAllowsOnlyItsPiecesUntilItIsMade) {
    Start({"BBG", "RRG", "YKY"});
    const std::array cells = {At("A2"), At("B2")};
    game->GetScript().ForcePlayMove(Board(), cells, true);
    EXPECT_EQ(Tap("C1"), Refused);
    EXPECT_EQ(Tap("B2"), Refused);
    EXPECT_EQ(Tap("A2"), Played);
    EXPECT_EQ(Tap("C1"), Played);
}

}  // namespace
