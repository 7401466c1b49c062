#include "battle/board/rules/obstacles/ObstacleFixture.h"

namespace {

using testing::ElementsAre;

class LaunchObstacleTest : public ObstacleFixture {
protected:
    std::vector<CellIndex> GetCellsDestroyedBy(DestroyType cause) const {
        std::vector<CellIndex> cells;
        for (const BoardChange& change : GetChanges(Kind::Destroyed)) {
            if (change.cause == cause) cells.push_back(change.from);
        }
        return cells;
    }

    int CountBubbles() const { return Board().FindTiles("GridCell_Bubble").GetCount(); }

    void LimitBubbles(std::string_view count) {
        keys["tileSpawnLimits"] = {{"tileSpawnLimits_tileName_0", "GridCell_Bubble"},
                                   {"tileSpawnLimits_maxSpawnsPerLevel_0", count}};
    }
};

TEST_F(LaunchObstacleTest, ThreeMissilesShareOutTheCellsThatTheLevelNames) {
    const std::vector<std::tuple<std::string_view, size_t, size_t>> cases = {
        {"A3,B3, c3,D3,E3", 3, 3}, {"A3,Z9,I9,,x", 3, 1}, {"", 0, 0}};
    for (const auto& [targets, missiles, destroyed] : cases) {
        Define('m', "Block_Missiles", {{"_BlockObstacleMissiles_targetGridCells", targets}});
        Start({"......", "......", "RBGYPm"});
        Strike("F3");
        EXPECT_THAT(GetChanges(Kind::Effect), testing::IsEmpty());
        Strike("F3");
        EXPECT_EQ(GetChanges(Kind::Effect).size(), missiles) << targets;
        EXPECT_EQ(GetCellsDestroyedBy(DestroyType::LineOrAreaClear).size(), destroyed) << targets;
    }
}

TEST_F(LaunchObstacleTest, NothingFallsUntilTheMissilesHaveLanded) {
    Define('m', "Block_Missiles", {{"_Block_startingCounter", 1}, {"_BlockObstacleMissiles_targetGridCells", "A2"}});
    Start({"G..", "B.m", "RRR"});
    Tap("A3");
    EXPECT_THAT(Draw(), ElementsAre("...", "...", "G.."));
    EXPECT_GE(GetChanges(Kind::Fell).at(0).time, GetChanges(Kind::Effect).at(0).endTime);
}

TEST_F(LaunchObstacleTest, ALauncherThatCannotBeBrokenFiresOnceATurn) {
    Define('m', "Block_Missiles", {{"_Block_startingCounter", -1}, {"_BlockObstacleMissiles_targetGridCells", "C3"}});
    Start({".B.", ".B.", "RRm"});
    for (const char* cell : {"A3", "B3"}) {
        BeginTurn();
        game->Tap(At(cell));
        game->Advance(3);
        EXPECT_EQ(GetChanges(Kind::Effect).size(), 3u);
    }
}

TEST_F(LaunchObstacleTest, ARocketIsChargedByItsColourAndClearsWhatLiesAhead) {
    Define('r', "Block_SpaceRocket", {{"_Block_startingCounter", 2}, {"_rocketDirection", "Left"}});
    Start({".....BR", ".....BR", "GYPrGYR"});
    Tap("F1");
    EXPECT_EQ(GetHits("D3"), 2);
    Tap("G1");  // one more than it needs
    EXPECT_THAT(GetCellsDestroyedBy(DestroyType::SpaceRocket), ElementsAre(At("C3"), At("B3"), At("A3")));
    EXPECT_EQ(Draw()[2], "....GY.");
    EXPECT_EQ(GetChanges(Kind::Effect).size(), 1u);
    EXPECT_EQ(CountDestroyed(ObstacleType::SpaceRocket), 1);
}

TEST_F(LaunchObstacleTest, ARocketWithoutAColourTakesAnyAndLeavesFromTheEdgeToo) {
    Define('r', "Block_SpaceRocket", {{"_Block_startingCounter", 2}, {"_rocketColor", "None"}});
    Start({"r..", "...", ".BB"});
    Tap("B3");
    EXPECT_EQ(Count(ObstacleType::SpaceRocket), 0);
    EXPECT_TRUE(game->IsReady());
}

TEST_F(LaunchObstacleTest, ARocketWhoseFlightIsCutShortCanStartAgain) {
    Define('r', "Block_SpaceRocket", {{"_Block_startingCounter", 1}});
    Start({"...", "..R", "rRR"});
    game->DestroyGridCell(At("C2"), abilityHit);
    game->Shuffle(false);
    game->RunToEnd();
    EXPECT_EQ(GetHits("A3"), 1);
    Tap("B3");
    EXPECT_EQ(Count(ObstacleType::SpaceRocket), 0);
}

TEST_F(LaunchObstacleTest, APumpSpraysOnePieceForEachHitUpToTheLimit) {
    Define('p', "Block_Pump");
    Define('o', "Block_Balloon");
    keys["spawnLimits"] = {{"spawnLimits_gemType_0", "Obstacle"},
                           {"spawnLimits_obstacleType_0", "Balloon"},
                           {"spawnLimits_maxBoardCount_0", "2"}};
    Start({"###", "#.#", "p*R"});
    Strike("A3");
    EXPECT_EQ(Count(ObstacleType::Balloon), 1);
    Strike("A3");
    EXPECT_THAT(Draw(), ElementsAre("###", "#o#", "p*o"));

    Start({"...", "...", "p.."});
    for (int hit = 0; hit < 3; ++hit) Strike("A3");
    EXPECT_EQ(Count(ObstacleType::Balloon), 2);
}

TEST_F(LaunchObstacleTest, AFishBlowsBubblesUntilTheLevelAllowsNoMore) {
    Define('f', "Block_Fish");
    LimitBubbles("2");
    Start({"....", "....", "fRRf"});
    OpenTurn();
    for (int hit = 0; hit < 3; ++hit) Strike("A3");
    EXPECT_EQ(CountBubbles(), 2);
    EndTurn();
    OpenTurn();
    EXPECT_EQ(GetPicture("D3"), "obstacles/fish#spent");
}

TEST_F(LaunchObstacleTest, SoapCoversTheFreeCellsAndPlainGemsAroundIt) {
    Define('s', "Block_Soap");
    Start({"....", "R...", "sR*B"});
    Strike("A3");
    EXPECT_EQ(Board().GetTiledCells(), CellSet::OfArea(0, 1, 2, 2));

    Start({"....", "#...", "Rs*B"});
    Strike("B3");
    EXPECT_EQ(CountBubbles(), 4);

    legend['m'] = {{"_objectprefab", "Block_Red"}, {"_prefab", "Test_Mat"}};
    Start({"...", "ms.", "RBG"});
    Strike("B2");
    EXPECT_EQ(CountBubbles(), 8) << "A goal may ask for the mat.";

    LimitBubbles("3");
    Start({"...", ".s.", "RBG"});
    Strike("B2");
    EXPECT_EQ(Board().GetTiledCells(), CellSet::OfArea(0, 0, 1, 3));
}

TEST_F(LaunchObstacleTest, ABubblePopsWithAGemOnceItHasArrived) {
    Define('o', "GridCell_Bubble", {{"_objectprefab", "Block_Balloon"}});
    Define('r', "GridCell_Bubble", {{"_objectprefab", "Block_Red"}});
    Start({"...", "...", "orB"});
    Board().LayTile(*GetTestContent().FindTileTemplate("GridCell_Bubble"), At("C3"), At("A1"));
    for (const std::string_view cell : {"C3", "B3", "A3"}) Strike(cell, powerHit);
    EXPECT_EQ(Draw()[2], "...");
    EXPECT_EQ(Board().GetTiledCells(), CellSet::Of(At("A3")) | CellSet::Of(At("C3")));
}

}  // namespace
