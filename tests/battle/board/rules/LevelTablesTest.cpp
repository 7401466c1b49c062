#include <gmock/gmock.h>

#include "battle/board/tables/LevelSequenceData.h"
#include "battle/board/tables/SpawnGemsData.h"
#include "core/params/MiscParams.h"
#include "core/tables/ContentFolder.h"
#include "engine/files/ReadFile.h"
#include "inventory/tables/ConsumableData.h"
#include "superstars/tables/SSGroupData.h"
#include "support/BoardFixture.h"
#include "support/ItemTables.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;
using testing::Field;
using testing::FieldsAre;

struct DemoLevels : LevelArchive {
    std::string GetCachedLevelJson(std::string_view entryName) const override {
        return ReadWholeFile(ContentFolder::Demo().GetRoot() / "levels" / entryName).value_or("");
    }
};

class LevelTablesTest : public testing::Test {
protected:
    LevelTablesTest() {
        tables.files["db_SpawnItems.json"] =
            R"([{"ID": "A", "e1": "SoftCurrency:5", "f1": 3, "e2": "Tape", "e4": "Never"},
                                                 {"ID": "B", "e1": "Shard"}])";
        tables.files["db_GachaWeights.json"] = R"([{"ItemID": "SoftCurrency", "gold": 1, "gems": 9},
                                                   {"ItemID": "HardCurrency", "gems": 1}])";
        tables.Load<ConsumableDataManager>(R"([{"ID": "Chair", "CurrencyID": "Tape", "AbilityID": "Eat"},
            {"ID": "Ladder", "CurrencyID": "Tape", "AbilityID": "Eat"}, {"ID": "Belt", "CurrencyID": "Tape", "AbilityID": "Eat"}])");
        tables.files["db_Levels.json"] = R"([
            {"id": "LEVEL7", "LevelFile": "levels/a.json", "StarScore1": 10, "StarScore2": 20, "Unlocks": "Chair,Table",
             "LevelAwards": "none gold:2, gems gold:x", "AwardHighlight": 2, "SpawnItems": "A,Unknown,B",
             "CharacterSlot1": "Oma", "CharacterSlot2": "Yeti", "BlockedCharacters": "SS_none, SS_oma",
             "RecommendedCharacters": "2, 0, x, 9"},
            {"id": "Level8", "Unlocks": "Chair,Ladder"}, {"id": "stage9", "Unlocks": "Belt"}])";
        tables.files["db_LevelsSequences.json"] = R"([
            {"id": "first"},
            {"id": "copy", "Group": "ToC", "StartTime": "2000-01-01", "EndTime": "2999-01-01", "LevelOverride": "LEVEL7",
             "StarScore2": 25, "DifficultyOverride": "Hard", "ForceToMainMenuOverride": "1",
             "AwardHighlightOverride": "1"},
            {"id": "follows"},
            {"id": "over", "Group": "Old", "StartTime": "2000-01-01", "EndTime": "2001-01-01"},
            {"id": "soon", "Group": "Next", "StartTime": "2998-01-01", "EndTime": "2999-01-01"},
            {"id": "late", "Group": "ToC"}])";
        Tables::Load(sequences, tables);
    }

    ItemTables tables;
    LevelDataManager& levels = LevelDataManager::Instance();
    LevelSequenceDataManager& sequences = LevelSequenceDataManager::Instance();
};

TEST_F(LevelTablesTest, ALevelReadsItsLists) {
    const LevelData& level = *levels.GetData(0);
    const GachaWeightDataManager& weights = GachaWeightDataManager::Instance();
    EXPECT_THAT(level.Awards,
                ElementsAre(FieldsAre(weights.GetData("gold"), 3), FieldsAre(weights.GetData("gems"), 1)));
    EXPECT_EQ(level.GetHighlightAward()->GetItemID(), "HardCurrency");
    EXPECT_THAT(level.BlockedCharactersList, ElementsAre(SSGroupDataManager::Instance().GetData("SS_oma")));
    EXPECT_TRUE(level.IsCharacterSuggested("Oma"));
    EXPECT_FALSE(level.IsCharacterRecommended("Oma"));
    EXPECT_TRUE(level.IsCharacterRecommended("Yeti"));
    EXPECT_THAT((std::array{levels.GetLevelToUnlock("Chair"), levels.GetLevelToUnlock("Ladder"),
                            levels.GetLevelToUnlock("Belt")}),
                ElementsAre(7, 8, 2147483647));
}

TEST_F(LevelTablesTest, SpawnItemsAreCountedThroughAllGroups) {
    const auto& groups = levels.GetData(0)->LevelSpawnItems;
    EXPECT_EQ(SpawnItemsData::GetSpawnItemsCount(groups), 3);
    EXPECT_THAT(*SpawnItemsData::GetSpawnItemAtIndex(groups, 0), FieldsAre(Field(&RewardEntry::Amount, 5), 3));
    EXPECT_THAT(*SpawnItemsData::GetSpawnItemAtIndex(groups, 2),
                FieldsAre(Field(&RewardEntry::rewardAsString, "Shard"), 1));
    EXPECT_EQ(SpawnItemsData::GetSpawnItemsIndex(groups, 2), 1) << "The unknown group is passed over.";
    for (const int outside : {-1, 3}) EXPECT_EQ(SpawnItemsData::GetSpawnItemAtIndex(groups, outside), nullptr);
}

TEST_F(LevelTablesTest, SequenceRowsJoinTheirGroupAndCopyLevels) {
    Tables::UnloadAll();
    Tables::Load(sequences, tables);
    ASSERT_EQ(sequences.GetSequences().size(), 4u);
    const LevelSequenceGroupData* group = sequences.GetLevelSequenceData("ToC");
    EXPECT_THAT(sequences.GetActiveLevelSequences(), ElementsAre(group));
    EXPECT_EQ(group->GetLevel(5)->ID, "late");
    EXPECT_EQ(group->GetLevel(5)->LevelName, "3");
    EXPECT_THAT(group->GetRemainingTimeStrings(), testing::StartsWith("24855"));
    EXPECT_EQ(sequences.GetLevelSequenceData("Old")->GetRemainingTimeStrings(), "!!ENDED");

    const LevelData& copy = *group->GetLevel(0);
    EXPECT_EQ(copy.LevelFile, "levels/a.json");
    EXPECT_THAT(copy.StarScores, ElementsAre(10, 25, 0));
    EXPECT_EQ(copy.Difficulty, LevelDifficultyEnum::Hard);
    EXPECT_TRUE(copy.ForceToMainMenu);
    EXPECT_EQ(copy.GetHighlightAward()->GetItemID(), "SoftCurrency");
}

TEST_F(LevelTablesTest, TheTournamentFollowsTheLastLevel) {
    tables.files["db_MiscParams.json"] = R"([{"Parameter": "ToCLevelSequenceGroupID", "Value": "ToC"}])";
    Tables::Load(MiscParams::Instance(), tables);
    EXPECT_EQ(levels.GetLevelDataWithToC({2, 1, true})->ID, "stage9");
    EXPECT_EQ(levels.GetLevelDataWithToC({3, 1, true})->ID, "follows");
    EXPECT_EQ(levels.GetLevelDataWithToC({3, 1, false}), nullptr);
}

TEST_F(LevelTablesTest, AnotherOpenSequenceMakesNoTournament) {
    tables.files["db_MiscParams.json"] = R"([{"Parameter": "ToCLevelSequenceGroupID", "Value": "Old"}])";
    Tables::Load(MiscParams::Instance(), tables);
    EXPECT_FALSE(sequences.IsTournamentOfChampionsActive({3, 1, true}));
}

TEST_F(LevelTablesTest, EveryDemoRowNamesABoardOrAPieceThatExists) {
    Tables::UnloadAll();
    Tables::LoadAll(ContentFolder::Demo());
    ASSERT_GT(levels.GetLevelCount(), 0);
    for (const LevelData* level : levels.GetDatabase()) {
        EXPECT_FALSE(GoalInfo::LoadGoalsFromLevel(*level, GetTestContent(), DemoLevels()).empty()) << level->ID;
    }
    EXPECT_TRUE(GoalInfo::LoadGoalsFromLevel(LevelData(), GetTestContent(), DemoLevels()).empty());
    for (const SpawnGemsData* gem : SpawnGemsDataManager::Instance().GetDatabase()) {
        EXPECT_TRUE(GetTestContent().FindBlockTemplate(gem->blockTemplate)) << gem->ID;
    }
    for (const char* path : {"short", "levels/none.json"}) {
        EXPECT_FALSE(LevelDataManager::LoadLevelJson(path, DemoLevels())) << path;
    }
}

TEST_F(LevelTablesTest, TheGameCannotStartWithoutItsLevels) {
    const LogCapture log;
    EXPECT_THROW(levels.Load(TextTables()), TableError);
    EXPECT_THROW(sequences.Load(TextTables()), TableError);
}

}  // namespace
