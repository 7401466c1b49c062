#include "battle/board/rules/obstacles/ObstacleFixture.h"

namespace {

using testing::ElementsAre;

class TileTest : public ObstacleFixture {
protected:
    void DefineWall(char sign, int group, std::string_view color, int hits, bool showHealthBar) {
        Define(sign, "GridCell_Wall",
               {{"_startingCounter", hits},
                {"_WallTile_wallGroup", group},
                {"_WallTile_wallColor", color},
                {"_WallTile_showHealthBar", showHealthBar}});
    }

    int GetTileHits(std::string_view cell) const {
        const Tile* tile = Board().GetTile(At(cell));
        return tile ? tile->GetCounter() : 0;
    }
};

TEST_F(TileTest, AGemUnderATileJoinsNoMatchAndMayBeHeldInPlace) {
    struct Case {
        std::string_view tile;
        Picture after;
        int hitsLeft;
    };
    const std::vector<Case> cases = {
        {"GridCell_Cage", {"R..", "...", "..."}, 1},
        {"GridCell_Gate", {"R..", "...", "..."}, 2},
        {"GridCell_Ivy", {"...", "...", "R.."}, 1},
    };
    for (const Case& each : cases) {
        Define('t', each.tile, {{"_objectprefab", "Block_Red"}, {"_startingCounter", 2}});
        Start({"t..", "R..", "R.."});
        Tap("A3");
        EXPECT_EQ(Draw(), each.after) << each.tile;
        EXPECT_EQ(GetTileHits("A1"), each.hitsLeft) << each.tile;
    }
}

TEST_F(TileTest, AnObstacleIsSafeUntilItsGateIsDown) {
    Define('t', "GridCell_Gate", {{"_objectprefab", "Block_Crate"}});
    Start({"...", "...", "t.."});
    Strike("A3");
    Strike("A3", powerHit);
    EXPECT_EQ(GetHits("A3"), 2);
    Strike("A3");
    EXPECT_EQ(GetHits("A3"), 1);
}

TEST_F(TileTest, APlainCellWithHitsIsWornDownByPowersOnly) {
    Define('r', "Block_Red", {{"_startingCounter", 2}});
    legend['g'] = {{"_canContainBlock", 0}, {"_startingCounter", 2}};
    Start({"..g", "...", "rrB"});
    EXPECT_EQ(GetTileHits("C1"), 0) << "It is a gap.";
    Strike("A3", powerHit);
    Tap("A3");
    EXPECT_EQ(GetTileHits("A3"), 1);
    EXPECT_EQ(GetTileHits("B3"), 2);
    EXPECT_EQ(GetTileHits("C3"), 0);
}

TEST_F(TileTest, EachGemWearsDownOneWallAndAGroupFallsTogether) {
    DefineWall('a', 2, "Red", 2, true);
    DefineWall('b', 2, "Red", 5, false);
    DefineWall('c', 3, "Red", 5, true);
    DefineWall('d', 4, "None", 5, true);
    Start({"abcd.", ".....", "RRRBB"});
    Tap("D3");
    EXPECT_THAT((std::array{GetTileHits("A1"), GetTileHits("C1"), GetTileHits("D1")}), ElementsAre(2, 5, 3));
    Tap("A3");
    EXPECT_THAT((std::array{GetTileHits("A1"), GetTileHits("B1"), GetTileHits("C1"), GetTileHits("D1")}),
                ElementsAre(0, 0, 4, 3));
}

TEST_F(TileTest, ARotatorCarriesItsPiecesClockwiseAfterEveryTurn) {
    Define('t', "GridCell_Rotator", {{"_objectprefab", "Block_Red"}});
    Define('a', "Block_RotatorPiece", {{"_BlockObstacleRotatorPiece_rotationAngle", 180}});
    Start({"..PY", "tBPY", "aGKW"});
    Tap("D1");
    EXPECT_THAT(Draw(), ElementsAre("..P.", "aRP.", "GBKW"));
    EXPECT_EQ(BlockAt("A2")->GetLook().degrees, 90);

    Start({"...Y", "t..Y", "a..W"});
    Tap("D1");
    EXPECT_THAT(Draw(), ElementsAre("....", "a...", ".R.W"));
}

TEST_F(TileTest, ARotatorStandsStillAtAnEdgeOrAHoleAndUnderALargePiece) {
    Define('t', "GridCell_Rotator", {{"_objectprefab", "Block_Red"}, {"_Rotator_allowLargePiecesInRotator", true}});
    Define('l', "Block_Tower");
    for (const Picture& picture : {Picture{"Y..", "Y.t", "B.G"}, {"Y..", "Yt.", "BG#"}, {"Y..", "Ytl", "BG."}}) {
        Start(picture);
        Tap("A1");
        EXPECT_THAT(GetChanges(Kind::Moved), testing::IsEmpty()) << picture[1];
        EXPECT_TRUE(game->IsReady());
    }
}

}  // namespace
