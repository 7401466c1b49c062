#include "battle/board/rules/obstacles/ObstacleFixture.h"
#include "core/params/MiscParams.h"
#include "support/TextTables.h"

namespace {

using testing::ElementsAre;

class TurnObstacleTest : public ObstacleFixture {
protected:
    void PassTurn() {
        OpenTurn();
        EndTurn();
    }
};

TEST_F(TurnObstacleTest, SomeCanOnlyBeTakenAtTheRightTime) {
    struct Case {
        std::string_view templateName;
        /// m: a match beside it, a: an ability, |: the turn ends.
        std::string_view story;
        bool isTaken;
    };
    const std::vector<Case> cases = {
        {"Block_Mole", "m", false},      {"Block_Mole", "mm", true},       {"Block_Mole", "m|m", true},
        {"Block_Mole", "m||m", false},   {"Block_Mole", "am", true},       {"Block_Mole", "a|m", false},
        {"Block_Oyster", "m", false},    {"Block_Oyster", "mm", true},     {"Block_Oyster", "m|m", true},
        {"Block_Oyster", "m||m", false}, {"Block_Oyster", "m||m|m", true}, {"Block_IcedPenguin", "m||m", false},
        {"Block_Safe", "mm", false},     {"Block_Safe", "|m", true},       {"Block_Safe", "||m", false},
        {"Block_Safe", "a", true},
    };
    for (const auto& [templateName, story, isTaken] : cases) {
        Define('o', templateName);
        Start({"....", "....", "o.RR"});
        OpenTurn();
        for (const char step : story) {
            if (step != '|') {
                Strike("A3", step == 'a' ? abilityHit : Beside(GemType::Red));
                continue;
            }
            EndTurn();
            OpenTurn();
        }
        EXPECT_EQ(!BlockAt("A3"), isTaken) << templateName << " " << story;
    }
}

TEST_F(TurnObstacleTest, ASafeOfManyHitsCountsForItsGoalWithTheFirst) {
    Define('o', "Block_Safe", {{"_Block_startingCounter", 3}});
    Start({"...", "...", "o.."});
    Strike("A3", abilityHit);
    EXPECT_EQ(CountDestroyed(ObstacleType::Safe), 1);
}

TEST_F(TurnObstacleTest, JellySpreadsAsFarAsTheLevelLets) {
    struct Case {
        JsonObject keys;
        char second;
        int jellies;
    };
    const JsonObject atMostThree{{"spawnLimits_gemType_0", "Obstacle"},
                                 {"spawnLimits_obstacleType_0", "Jelly"},
                                 {"spawnLimits_maxBoardCount_0", "3"}};
    const std::vector<Case> cases = {
        {{}, 'j', 3},
        {{{"maxJellySpawnsPerTurn", 0}}, 'j', 2},
        {{{"maxJellySpawnsPerTurn", -1}}, 'j', 4},
        {{{"maxJellySpawnsPerTurn", -1}}, 'c', 3},
        {{{"maxJellySpawnsPerTurn", -1}, {"spawnLimits", atMostThree}}, 'j', 3},
    };
    Define('j', "Block_Jelly");
    Define('c', "GridCell_Cage", {{"_objectprefab", "Block_Jelly"}});
    for (const Case& each : cases) {
        keys = each.keys;
        Start({".......", ".......", fmt::format("jBGGRY{}", each.second)});
        Tap("C3");
        EXPECT_EQ(Count(ObstacleType::Jelly), each.jellies) << WriteJson(keys);
    }
}

TEST_F(TurnObstacleTest, JellyRestsAfterATurnThatDestroyedSome) {
    Define('j', "Block_Jelly");
    Start({".......", ".......", "jBYYjGG"});
    Tap("G3");
    EXPECT_EQ(Draw()[2], "jBYY...");
    Tap("C3");
    EXPECT_EQ(Draw()[2], "jj.....");
}

TEST_F(TurnObstacleTest, AMovingObstacleFollowsItsListAndTradesWithLooseGemsOnly) {
    Define('w', "Test_Walker");
    Define('c', "GridCell_Cage", {{"_objectprefab", "Block_Yellow"}});
    Start({"YGYP", "BRcP", "wGBY"});
    PassTurn();
    EXPECT_THAT(Draw(), ElementsAre("YGYP", "wRYP", "BGBY"));
    PassTurn();
    PassTurn();
    EXPECT_THAT(Draw(), ElementsAre("YwYP", "RGYP", "BGBY"));

    Start({"YGYP", "BcGP", "GwBY"});
    PassTurn();
    EXPECT_EQ(Draw()[2], "GwBY");
}

TEST_F(TurnObstacleTest, AMovingObstacleRestsInATurnInWhichItFell) {
    Define('w', "Test_Walker");
    Start({"Y..P", "wG.P", "RRBB"});
    Tap("A3");
    EXPECT_THAT(Draw(), ElementsAre("...P", "Y..P", "wGBB"));
    Tap("C3");
    EXPECT_THAT(Draw(), ElementsAre("....", "w..P", "YG.P"));
}

TEST_F(TurnObstacleTest, APotionAnswersToTheColourOfTheTurn) {
    Define('p', "Block_Potion",
           {{"_BlockObstaclePotion_startingColor", "Green"},
            {"_BlockObstaclePotion_possibleGemColors", {{"possibleGemColor0", "Blue"}}}});
    Start({".....", ".....", "pp.RR"});
    Strike("A3", Beside(GemType::Blue));
    Strike("B3", Beside(GemType::Green));
    EXPECT_EQ(Draw()[2], "p..RR");
    PassTurn();
    Strike("A3", Beside(GemType::Green));
    EXPECT_EQ(Draw()[2], "p..RR");
    Strike("A3", Beside(GemType::Blue));
    EXPECT_EQ(Draw()[2], "...RR");
}

TEST_F(TurnObstacleTest, ALovePotionTurnsOthersAndAllKeepItsColour) {
    const TextTables tables;
    MiscParams::Instance().LoadText(R"([{"Parameter": "LovePotionConvertCount", "Value": 2}])");
    Define('p', "Block_Potion", {{"_BlockObstaclePotion_possibleGemColors", {{"possibleGemColor0", "Blue"}}}});
    Define('l', "Block_Potion", {{"_BlockObstaclePotion_isLovePotion", true}});
    Start({"......", "......", "lpppRR"});
    Strike("A3");
    PassTurn();
    const auto isRed = [&](CellIndex cell) { return Board().GetBlock(cell)->GetLook().color == GemType::Red; };
    EXPECT_EQ(Board().GetNonGems().Where(isRed).GetCount(), 2);
    EXPECT_EQ(Count(ObstacleType::Potion), 3);
}

}  // namespace
