#include "battle/board/rules/battle/DWGameBlockItem.h"
#include "battle/board/tables/GemData.h"
#include "support/BoardFixture.h"

namespace {

using testing::ElementsAre;

class SpawnTest : public BoardFixture {
protected:
    const Picture large = Picture(9, std::string(9, '.'));
    int itemsLeft = 0;

    int Count(GemType gemType, ObstacleType obstacleType = ObstacleType::None) const {
        return Board().FindBlocks(gemType, obstacleType).GetCount();
    }

    std::optional<ItemDrop> CheckForItemDrop() override {
        if (itemsLeft == 0) return std::nullopt;
        return ItemDrop{GetTestContent().FindGemTemplate(GemType::Item), --itemsLeft};
    }
    bool IsCharacterShard(int spawnItemIndex) const override { return spawnItemIndex == 0; }
};

TEST_F(SpawnTest, TheFirstFillHasAMoveInTapModeAndNoLineInSwapMode) {
    Spawn({"Block_Red", "Block_Blue", "Block_Green", "Block_Yellow", "Block_Purple", "Block_White", "Block_Black"});
    for (options.seed = 0; options.seed < 40; ++options.seed) {
        options.gameMode = GameMode::Tap1ToMatch2;
        Start({"...", "___", "___"});
        EXPECT_FALSE(game->GetPossibleMoves().empty());
        options.gameMode = GameMode::Swap2ToMatch3;
        Start(large);
        EXPECT_TRUE(Board().GetEmptyCells().IsEmpty());
        EXPECT_TRUE(GetChanges(BoardChange::Kind::Destroyed).empty());
    }
}

TEST_F(SpawnTest, TheFirstFillReachesUnderStartingPiecesAndThroughHiddenRows) {
    legend['X'] = {{"_objectprefab", "Test_Box"}};
    Spawn({"Block_Red"});
    keys = {{"hiddenRowCount", 1}};
    Start({"...", "X#.", "...", "..."});
    EXPECT_THAT(Draw(), ElementsAre("...", "X#R", "R.R", "R.R"));
    keys["initialBoardFillType"] = "PreFilledRandomly";
    Start({"...", "X#.", "...", "..."});
    EXPECT_EQ(Draw()[3], "RRR");
}

TEST_F(SpawnTest, ThePiecesOfTheHiddenRowsAreTheNextToComeIn) {
    legend['X'] = {{"_objectprefab", "Test_Box"}, {"_Block_startingCounter", 3}};
    Spawn({"Block_White"});
    keys = {{"hiddenRowCount", 2}};
    Start({"X.G", "..B", "RRY", "BYP", "YPB"});
    EXPECT_EQ(Draw()[2], "RRY");
    Tap("A3");
    EXPECT_EQ(Draw()[2], "WWY");
    Tap("A3");
    EXPECT_EQ(Draw()[2], "XWY");
    EXPECT_EQ(BlockAt("A3")->counter, 3);
}

TEST_F(SpawnTest, ListsAreFollowedInOrderOrByWeightWithinTheirRows) {
    keys["spawner0_spawningEnabled"] = keys["spawner1_spawningEnabled"] = keys["spawner2_spawningEnabled"] = true;
    keys["spawner0_spawnOrder"] = "Sequential";
    keys["spawner0_spawnList"] = {{"spawnBlockPrefab0", "Block_Red"}, {"spawnBlockPrefab1", "Block_Blue"}};
    keys["spawner1_spawnList"] = {{"spawnBlockPrefab0", "Block_Green"},
                                  {"maxSpawnRow0", 1},
                                  {"spawnBlockPrefab1", "Block_White"},
                                  {"minSpawnRow1", 2}};
    keys["spawner2_spawnList"] = {{"spawnBlockPrefab0", "Block_Black"}, {"spawnWeight0", 0},
                                  {"spawnBlockPrefab1", "Nothing"},     {"spawnBlockPrefab2", "Block_Yellow"},
                                  {"spawnBlockPrefab3", "Block_Red"},   {"disableSpawnDuringInitialFill3", true}};
    Start({"...", "...", "..."});
    EXPECT_THAT(Draw(), ElementsAre("RGY", "BWY", "RWY"));
}

TEST_F(SpawnTest, AWeightBonusBringsMoreOfItsColor) {
    Spawn({"Block_Red", "Block_Blue"});
    const auto countRed = [&](float bonus) {
        GemDataManager::Instance().ClearWeightBonuses();
        if (bonus != 0) GemDataManager::Instance().SetWeightBonusPercentage(GemType::Red, bonus);
        int count = 0;
        for (options.seed = 0; options.seed < 20; ++options.seed) {
            Start(large);
            count += Count(GemType::Red);
        }
        return count;
    };
    const int all = 20 * 81;
    EXPECT_NEAR(countRed(0), all / 2, all / 16);
    EXPECT_NEAR(countRed(200), all * 3 / 4, all / 16);
    EXPECT_EQ(countRed(-100), 0);
    GemDataManager::Instance().ClearWeightBonuses();
}

TEST_F(SpawnTest, AnEntryThatNamesNothingLeavesNoHole) {
    Spawn({"Block_Red", "Nothing", "Nothing", "Block_Blue"});
    for (int column = 0; column < 3; ++column) keys[fmt::format("spawner{}_spawnOrder", column)] = "Sequential";
    Start({"...", "...", "..."});
    EXPECT_THAT(Draw(), ElementsAre("RRR", "BBB", "RRR"));
}

TEST_F(SpawnTest, ARequiredColorComesInSpiteOfABanOnlyFromTheUsualList) {
    for (int column = 0; column < 9; ++column) keys[fmt::format("spawner{}_spawningEnabled", column)] = true;
    keys["spawnLimits"] = {{"spawnLimits_gemType_0", "Red"}, {"spawnLimits_minBoardCount_0", "4"}};
    effects.AddBattleEffect(std::make_unique<DWBattleEffectPreventSpawn>(GemType::Red), -1, 0);
    Start(large);
    EXPECT_EQ(Count(GemType::Red), 4);
    Spawn({"Block_Red", "Block_Blue"});
    Start(large);
    EXPECT_EQ(Count(GemType::Red), 0);
}

TEST_F(SpawnTest, ALimitOnOnePowerGemCountsThemAll) {
    Spawn({"Block_Power_ClearArea", "Block_Red"});
    keys["spawnLimits"] = {{"spawnLimits_gemType_0", "Power_ClearArea"}, {"spawnLimits_maxBoardCount_0", "2"}};
    Picture picture = large;
    picture[8][0] = '|';
    Start(picture);
    EXPECT_EQ(Board().GetCellsOf(GemType::Power_ClearArea).GetCount(), 1);
}

TEST_F(SpawnTest, ALargePieceSpawnsOnlyWhereItFits) {
    legend['S'] = {{"_objectprefab", "Test_Slab"}};
    Spawn({"Test_Slab"});
    Start({"...", "...", "..."});
    EXPECT_THAT(Draw(), ElementsAre("...", "SS.", "SS."));
}

TEST_F(SpawnTest, LimitsBoundWhatComes) {
    Spawn({"Block_Red", "Block_Blue", "Block_Green", "Test_Box"});
    keys["spawnLimits"] = {{"spawnLimits_gemType_0", "Red"},      {"spawnLimits_maxBoardCount_0", "2"},
                           {"spawnLimits_gemType_1", "Obstacle"}, {"spawnLimits_obstacleType_1", "CanToss"},
                           {"spawnLimits_minBoardCount_1", "9"},  {"spawnLimits_maxSpawnsPerLevel_1", "9"}};
    Start(large);
    EXPECT_EQ(Count(GemType::Red), 2);
    EXPECT_EQ(Board().GetCellsOf(ObstacleType::CanToss), GetRowCells(8));

    const SpawnLimits limits = game->GetSpawnLimits();
    EXPECT_EQ(limits.GetSpawnedGemCount(GemType::Obstacle, ObstacleType::CanToss, true), 9);
    EXPECT_EQ(limits.GetSpawnedGemCount(GemType::Red, ObstacleType::None, true), -1);
    EXPECT_EQ(limits.GetSpawnedGemCount(GemType::White, ObstacleType::None, true), 0);
    EXPECT_EQ(Board().GetSpawnCount("Test_*o?"), 9);
}

TEST_F(SpawnTest, EffectsBanAndFavorColorsUntilTheyExpire) {
    Spawn({"Block_Red", "Block_Blue", "Block_Green", "Block_Yellow", "Block_Purple"});
    effects.AddBattleEffect(std::make_unique<DWBattleEffectPreventSpawn>(GemType::Blue), -1, 0);
    effects.AddBattleEffect(std::make_unique<DWBattleEffectIncreaseSpawnRate>(GemType::Red, 0.7f), 3, 3);
    effects.AddBattleEffect(std::make_unique<DWBattleEffectIncreaseSpawnRate>(GemType::Red, 1.f), 2, 3);
    const std::vector<std::tuple<int, int, int>> redsByTurn = {{4, 81, 81}, {5, 48, 72}, {6, 10, 32}};
    for (const auto& [turn, least, most] : redsByTurn) {
        effects.RemoveExpiredBattleEffects(turn);
        Start(large);
        EXPECT_EQ(Count(GemType::Blue), 0);
        EXPECT_THAT(Count(GemType::Red), testing::AllOf(testing::Ge(least), testing::Le(most)));
    }
}

TEST_F(SpawnTest, ForcedColorsComeFirstThenTheQueueThenTheHiddenRows) {
    Spawn({"Block_White"});
    keys["hiddenRowCount"] = 1;
    Start({"...G", "RRRR", "BGYP", "GYPB"});
    int asked = 0;
    game->GetScript().ForceSpawnGemType(GemType::Black, [&] { return ++asked > 1; });
    game->GetScript().QueueSpawnedGemType(GemType::Blue);
    Tap("A2");
    EXPECT_EQ(Draw()[1], "KBWG");
}

TEST_F(SpawnTest, AnItemDropsInAndIsCollectedByAMatchBesideIt) {
    Spawn({"Block_White"});
    Start({"RRY", "BBG", "GYP"});
    itemsLeft = 1;
    Tap("A1");
    ASSERT_EQ(BlockAt("A1")->GetGemType(), GemType::Item);
    EXPECT_EQ(Board().GetCharacterShardBlockCount(), 1);
    EXPECT_EQ(Tap("A1"), PZGame::MoveResult::Refused);
    Tap("A2");
    EXPECT_THAT(game->GetBlastTallies().GetCollectedSpawnItemIndices(), ElementsAre(0));
    EXPECT_EQ(GetChanges(BoardChange::Kind::Collected).at(0).value, -1);
}

}  // namespace
