#include "battle/board/rules/battle/DWGameBlock.h"
#include "battle/board/rules/obstacles/ObstacleFixture.h"
#include "battle/board/rules/obstacles/PZGameBlockObstacleSodaBottles.h"

namespace {

using enum GemType;
using testing::ElementsAre;
using testing::HasSubstr;

class HitObstacleTest : public ObstacleFixture {};

TEST_F(HitObstacleTest, AHitThatIsSurvivedChangesWhatHurtsNext) {
    struct Case {
        std::string_view templateName;
        JsonObject keys;
        /// Each blow with the hits that are left after it.
        std::vector<std::pair<Hit, int>> blows;
    };
    const Hit corner{DestroyType::AdjacentMatch_Diagonal, nullptr, Blue};
    const JsonObject blueEgg{{"_BlockObstacleEasterEgg_possibleGemColors", {{"possibleGemColor0", "Blue"}}}};
    const JsonObject badEgg{{"_BlockObstacleEasterEgg_possibleGemColors", {{"possibleGemColor0", "Mauve"}}}};
    const JsonObject blueArrow{{"_BlockObstacleRotatorPiece_adjacentMatchGemType", "Blue"},
                               {"_BlockObstacleRotatorPiece_destroyedByPowerPieces", false}};
    const std::vector<Case> cases = {
        {"Block_Coconut", {}, {{Beside(Red), 2}, {powerHit, 1}, {Beside(Red), 0}}},
        {"Block_Vase_Red", {}, {{Beside(Blue), 2}, {Beside(Red), 1}, {Beside(Blue), 0}}},
        {"Block_EasterEgg", blueEgg, {{Beside(Red), 1}, {Beside(Red), 1}, {corner, 1}, {Beside(Blue), 0}}},
        {"Block_EasterEgg", badEgg, {{Beside(Red), 1}, {Beside(Green), 0}}},
        {"Block_RotatorPiece", blueArrow, {{Beside(Red), 2}, {powerHit, 2}, {abilityHit, 1}, {Beside(Blue), 0}}},
    };
    for (const Case& each : cases) {
        Define('o', each.templateName, each.keys);
        Start({"...", "...", ".o."});
        for (size_t blow = 0; blow < each.blows.size(); ++blow) {
            Strike("B3", each.blows[blow].first);
            EXPECT_EQ(GetHits("B3"), each.blows[blow].second) << each.templateName << ", blow " << blow;
        }
    }
}

TEST_F(HitObstacleTest, AHitMakesHoneyStickAndASnowGlobeFall) {
    Define('h', "Block_HoneyJar");
    Define('s', "Block_SnowGlobe");
    Start({"hs.hs", "RR.B.", "BG.Y."});
    Tap("A2");
    EXPECT_THAT(Draw(), ElementsAre("h..hs", ".s.B.", "BG.Y."));
}

TEST_F(HitObstacleTest, EachBottleBreaksToItsOwnColourAndKeepsItsPlace) {
    Define('s', "Block_SodaBottles",
           {{"_Block_startingCounter", 9},
            {"_BlockObstacleSodaBottles_bottleColor0", "Red"},
            {"_BlockObstacleSodaBottles_bottleColor1", "None"},
            {"_BlockObstacleSodaBottles_bottleColor2", "Blue"},
            {"_BlockObstacleSodaBottles_bottleColor3", "Red"}});
    Start({"...", "s..", "..."});
    Strike("A2", Beside(Green));
    EXPECT_EQ(GetHits("A2"), 3);
    Strike("A2", Beside(Red));
    EXPECT_EQ(GetPicture("A2"), "obstacles/soda-bottles#blue1 red2 ");

    const std::optional<int> aimedAt =
        static_cast<PZGameBlockObstacleSodaBottles*>(BlockAt("A2"))->GetTargetBottleForAbility();
    Strike("A2", abilityHit);
    EXPECT_THAT(GetPicture("A2"), testing::EndsWith(aimedAt == 1 ? "#red2 " : "#blue1 "));
    Strike("A2", powerHit);
    EXPECT_EQ(CountDestroyed(ObstacleType::SodaBottles), 1);

    JsonObject seven;
    for (int place = 0; place < 7; ++place) {
        seven[fmt::format("_BlockObstacleSodaBottles_bottleColor{}", place)] = place < 6 ? "Red" : "Blue";
    }
    Define('s', "Block_SodaBottles", seven);
    Start({"...", "s..", "..."});
    Strike("A2", Beside(Red));
    EXPECT_EQ(GetPicture("A2"), "obstacles/soda-bottles#blue0 red1 red2 red3 red4 red5 ");
}

TEST_F(HitObstacleTest, AStoneTakesItsWholeGroupWithIt) {
    Define('s', "Block_Stone");
    Define('w', "Block_Stone", {{"_Block_startingCounter", 1}});
    Start({".....", "Rs...", "Rws.s"});
    EXPECT_EQ(GetPicture("B3"), "obstacles/stone#hits1 up right ");
    Tap("A3");
    EXPECT_THAT(Draw(), ElementsAre(".....", ".....", "....s"));
    EXPECT_EQ(CountDestroyed(ObstacleType::Stone), 3);
}

TEST_F(HitObstacleTest, ASignCountsEachPanelOnceAndGoesWithTheLast) {
    Define('b', "Block_Billboard");
    SetGoal("Billboard", -1);
    Start({"....", "RR..", "bbb."});
    Tap("A2");
    Strike("A3");
    EXPECT_EQ(Count(ObstacleType::Billboard), 3);
    EXPECT_EQ(Board().GetRemainingCount(0), 1);
    EXPECT_THAT(GetPicture("A3"), HasSubstr("lit"));

    Strike("C3");
    EXPECT_EQ(Count(ObstacleType::Billboard), 0);
    EXPECT_EQ(CountDestroyed(ObstacleType::Billboard), 3);
    EXPECT_EQ(GetChanges(Kind::Collected).size(), 3u);
}

TEST_F(HitObstacleTest, ABarrelLeavesAPowerGemOfAColourInUse) {
    Define('o', "Block_Barrel", {{"_Block_startingCounter", 1}});
    Spawn({"Block_Green"});
    std::set<char> left;
    for (options.seed = 0; options.seed < 30; ++options.seed) {
        Start({"...", "...", ".o."});
        Strike("B3");
        left.insert(Draw()[2][1]);
    }
    EXPECT_THAT(left, testing::UnorderedElementsAre('|', '-', '*', 'g'));
}

TEST_F(HitObstacleTest, ABarrelThatNoMatchBreaksLeavesAGemThatIsATurnOld) {
    Define('o', "Block_Barrel", {{"_Block_startingCounter", 1}});
    for (const auto& [bottomRow, madeAfterTurn] : {std::pair{"RRo", 0}, std::pair{"-Ro", -1}}) {
        Start({"...", "...", bottomRow});
        Tap("A3");
        EXPECT_EQ(DWGameBlock::From(BlockAt("C3"))->madeAfterTurn, madeAfterTurn);
    }
}

TEST_F(HitObstacleTest, BirdhousesFallTogetherWhenTheirGoalIsReached) {
    Define('h', "Block_Birdhouse");
    SetGoal("Birdhouse", 2);
    Start({"...", "...", "h.h"});
    Strike("A3");
    EXPECT_EQ(Count(ObstacleType::Birdhouse), 2);
    Strike("A3");
    EXPECT_EQ(Count(ObstacleType::Birdhouse), 0);
}

TEST_F(HitObstacleTest, AHatGivesWithoutEndAndLooksEmptyOnceItsGoalIsReached) {
    Define('h', "Block_MagicHat");
    SetGoal("MagicHat", 2);
    Start({"...B", "RR.B", "Rh.B"});
    EXPECT_EQ(game->GetSpawnLimits().GetSpawnedGemCount(Obstacle, ObstacleType::MagicHat, false), -1);
    EXPECT_EQ(game->GetSpawnLimits().GetSpawnedGemCount(Obstacle, ObstacleType::Crate, false), 0);
    Tap("A2");
    EXPECT_TRUE(Board().AreAllGoalsCompleted());
    OpenTurn();
    EXPECT_THAT(GetPicture("B3"), HasSubstr("empty"));
}

}  // namespace
