#include "battle/board/tables/GemData.h"
#include "support/BoardFixture.h"
#include "support/TextTables.h"

namespace {

using testing::ElementsAre;

class GoalTest : public BoardFixture {
protected:
    void SetGoals(const std::vector<JsonObject>& goals) {
        keys = {{"useGoals", true}, {"goalCount", goals.size()}};
        for (size_t index = 0; index < goals.size(); ++index) {
            for (const auto& [key, value] : goals[index])
                keys[fmt::format("goal{}_{}", index, std::string(key))] = value;
        }
    }
};

TEST_F(GoalTest, EachKindOfGoalCountsWhatItAsksFor) {
    legend['m'] = {{"_objectprefab", "Block_Red"}, {"_prefab", "Test_Mat"}};
    legend['X'] = {{"_objectprefab", "Test_Box"}};
    struct Case {
        JsonObject goal;
        int before, after;
        bool isCompleted;
    };
    const std::vector<Case> cases = {
        {{{"gemType", "Red"}, {"gemCount", 1}}, 1, -2, true},
        {{{"gemType", "Red"}, {"gemCount", -1}}, 4, 1, false},
        {{{"gemType", "Obstacle"}, {"obstacleType", "CanToss"}, {"gemCount", -1}}, 1, 0, true},
        {{{"gemType", "Obstacle"}, {"obstacleType", "Crate"}, {"gemCount", 1}}, 1, 1, false},
        {{{"goalType", "UsePowerPieces"}, {"powerPieceType", "LineClear"}, {"powerPieceCount", 1}}, 1, 0, true},
        {{{"goalType", "ClearTiles"}, {"tileName", "Test_Mat"}, {"tileCount", 2}}, 2, 0, true},
        {{{"goalType", "ClearTiles"}, {"tileName", "Test_M?t"}, {"tileCount", 2}}, 2, 0, true},
        {{{"goalType", "ClearTiles"}, {"tileName", "Test_*"}, {"tileCount", -1}}, 3, 1, false},
        {{}, 0, 0, false},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(WriteJson(each.goal));
        SetGoals({each.goal});
        Start({"BGYmB", "GYBGY", "-mmXR"});
        EXPECT_EQ(Board().GetRemainingCount(0), each.before);
        Tap("A3");
        EXPECT_EQ(Board().GetRemainingCount(0), each.after);
        EXPECT_EQ(Board().AreAllGoalsCompleted(), each.isCompleted);
    }
}

TEST_F(GoalTest, OnlyPiecesThatAGoalStillNeedsFlyToIt) {
    SetGoals({{{"gemType", "Blue"}, {"gemCount", 9}}, {{"gemType", "Red"}, {"gemCount", 2}}});
    Start({"BGY", "GYB", "RRR"});
    Tap("A3");
    const auto flights = GetChanges(BoardChange::Kind::Collected);
    ASSERT_EQ(flights.size(), 2u);
    EXPECT_EQ(flights[1].value, 1);
}

TEST_F(GoalTest, WhatLiesUnderAPieceThatMustReachTheBottomIsAnObjectiveToo) {
    legend['D'] = {{"_objectprefab", "Test_Duck"}};
    SetGoals({{{"gemType", "Obstacle"}, {"obstacleType", "RubberDuck"}, {"gemCount", 1}}, {{"gemType", "Red"}}});
    Start({"BGY", "DYB", "GRP"});
    const auto findObjectives = [&](bool ignoreCompleted) {
        return Board().GetHomeCells().Where(
            [&](CellIndex cell) { return Board().IsAnObjective(*Board().GetBlock(cell), ignoreCompleted); });
    };
    EXPECT_EQ(findObjectives(true), CellSet::OfArea(0, 1, 1, 2));
    EXPECT_EQ(findObjectives(false), CellSet::OfArea(0, 1, 1, 2) | CellSet::Of(At("B3")));
}

TEST_F(GoalTest, PiecesAreAssembledInOrderAndSpawnedForIt) {
    const JsonObject pieces = {{"spawnBlockPrefab0", "Block_Blue"}, {"spawnWeight0", 1},
                               {"activeWeightScale0", 1e6},         {"columns0", "b, 2"},
                               {"spawnBlockPrefab1", "Block_Red"},  {"spawnWeight1", 0}};
    SetGoals({{{"goalType", "AssemblePieces"}, {"assembledPieces", pieces}}});
    Spawn({"Block_White"});
    Start({"RRR", "GYP", "RRK"});
    Tap("A1");
    EXPECT_EQ(Board().GetRemainingCount(0), 2);
    EXPECT_EQ(Draw()[0].substr(1), "BB");
    Tap("C1");
    EXPECT_EQ(Board().GetCurrentAssembledPieceIndex(0), 1);
    Tap("A3");
    EXPECT_EQ(game->GetEnding(), PZGame::Ending::Won);
}

TEST_F(GoalTest, PointsComeFromTheTablesTimesTheEffectsAndEarnStars) {
    const TextTables tables;
    GemDataManager::Instance().LoadText(R"([{"GemID": "Red", "BlockColor": "Red", "Points": 7}])");
    BoardContent content;
    content.ReadTables();
    SetGoals({{{"goalType", "ScorePoints"}, {"scoreType", "Score"}, {"score", 60}}});
    effects.AddBattleEffect(std::make_unique<DWBattleEffectMultiplyScore>(2.f), -1, 0);
    effects.AddBattleEffect(std::make_unique<DWBattleEffectStarBoost>(1.4f), -1, 0);
    Start({"BGY", "GYB", "RRR"}, content);
    Tap("A3");
    EXPECT_EQ(Board().GetScore(), 3 * 19);
    EXPECT_EQ(GetChanges(BoardChange::Kind::Destroyed).at(0).value, 19);
    EXPECT_EQ(Board().GetRemainingCount(0), 3);
    EXPECT_EQ(Board().GetStarCount({10, 57, 58}), 2);
    EXPECT_EQ(Board().GetStarCount({100, 0, 0}), 0);
    game = nullptr;
}

}  // namespace
