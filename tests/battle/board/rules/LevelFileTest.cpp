#include "battle/board/rules/level/LevelFileText.h"
#include "core/json/TextValues.h"
#include "core/tables/ContentFolder.h"
#include "engine/files/ReadFile.h"
#include "support/BoardFixture.h"

namespace {

using testing::HasSubstr;

class LevelFileTest : public BoardFixture {
protected:
    std::shared_ptr<const LevelBoardDef> Read(const Picture& picture = {"...", "...", "..."}) const {
        return LevelBoardDef::Deserialize(WriteJson(MakeLevel(picture)), GetTestContent());
    }
};

TEST_F(LevelFileTest, TheSizeIsClampedAndCellsAreCountedInIt) {
    keys = {{"gridWidth", 12},
            {"gridHeight", "2"},
            {"gridcell10_canContainBlock", "0"},
            {"gridcell11_canContainBlock", false},
            {"gridcell99_objectprefab", 5}};
    const auto level = Read();
    EXPECT_EQ(level->GetCells(), CellSet::OfArea(0, 0, 9, 3));
    EXPECT_EQ(level->cells[At("B2")].type, GridCellType::Outside_Blocking);
    EXPECT_EQ(level->cells[At("C2")].type, GridCellType::Inside);
    EXPECT_THAT(level->GetUsedColorGemTypes(),
                testing::ElementsAre(GemType::Purple, GemType::Yellow, GemType::Red, GemType::Blue, GemType::Black));
}

TEST_F(LevelFileTest, ABadValueFailsTheLoadAndNamesItsKey) {
    const std::vector<std::tuple<const char*, JsonValue, const char*>> cases = {
        {"gridWidth", "wide", "gridWidth"},
        {"initialBoardFillType", "Sideways", "initialBoardFillType"},
        {"spawner1_spawnList", 3, "spawner1_spawnList"},
        {"spawnLimits", JsonObject{{"spawnLimits_maxBoardCount_0", 3}}, "spawnLimits_maxBoardCount_0"},
        {"overrideStarScores0", INT_MIN, "overrideStarScores0"},
        {"maxMoves", nullptr, "maxMoves"},
        {"goalCount", -1, "goalCount"},
        {"goalCount", 2'000'000'000, "goalCount"},
    };
    for (const auto& [key, value, named] : cases) {
        keys = {{key, value}};
        EXPECT_THAT([&] { Read(); }, testing::ThrowsMessage<FieldError>(HasSubstr(named)));
    }
    for (const char* text : {"", "[]", R"({"gridWidth": 3, "gridHeight": 3, "hiddenRowCount": 0, "maxMoves": 1})"}) {
        EXPECT_THROW(LevelBoardDef::Deserialize(text, GetTestContent()), std::runtime_error) << text;
    }
}

TEST_F(LevelFileTest, WhatWouldOnlyShowInPlayFailsTheLoad) {
    const JsonObject endlessWeight{{"spawnBlockPrefab0", "Block_Red"}, {"activeWeightScale0", "NaN"}};
    const std::vector<std::pair<JsonObject, const char*>> cases = {
        {{{"goalCount", 1}, {"goal0_goalType", "ClearTiles"}, {"goal0_tileName", "Nothing*"}}, "goal0_tileName"},
        {{{"goalCount", 1}, {"goal0_assembledPieces", endlessWeight}}, "activeWeightScale0"},
        {{{"gridcell4_prefab", "GridCell_Wall"}, {"gridcell4_WallTile_wallGroup", "left"}}, "_WallTile_wallGroup"},
    };
    for (const auto& [faulty, named] : cases) {
        keys = faulty;
        EXPECT_THAT([&] { Read(); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr(named)));
    }
}

TEST_F(LevelFileTest, APieceThatWillNeverShowIsReported) {
    keys = {{"hiddenRowCount", 1},
            {"gridcell1_objectprefab", "Block_Nothing"},
            {"gridcell4_prefab", "GridCells/GridCell_Nothing"},
            {"spawner1_spawnList", JsonObject{{"spawnBlockPrefab0", "Block_Nothing"}}}};
    EXPECT_THAT(Read({"...", "...", "...", "..."})->warnings,
                testing::ElementsAre(HasSubstr("B2"), HasSubstr("Block_Nothing"), HasSubstr("spawner1_spawnList")));
}

TEST_F(LevelFileTest, APieceWithoutRoomIsLeftOutWithAWarning) {
    legend['S'] = {{"_objectprefab", "Prefabs_DW/Battle/Blocks/Test_Slab"}};
    const auto level = Read({"SR.", "..S", "..."});
    EXPECT_THAT(level->warnings,
                testing::ElementsAre(HasSubstr("GridCell_B1 contained Block_Red when it should have been empty "
                                               "(it is occupied by Test_Slab in A1)"),
                                     HasSubstr("GridCell_C2")));
    EXPECT_NE(level->cells[At("A1")].block, nullptr);
    EXPECT_EQ(level->cells[At("B1")].block, nullptr);
}

TEST_F(LevelFileTest, ASavedLevelReadsBackWhole) {
    const auto path = std::filesystem::temp_directory_path() / fmt::format("level-{}.json", getpid());
    const auto level = Read({"R#.", "._.", "..*"});
    ASSERT_TRUE(level->SaveToFile(path));
    EXPECT_EQ(LevelBoardDef::LoadFromFile(path, GetTestContent())->keys, level->keys);
    std::filesystem::remove(path);
    EXPECT_THROW(LevelBoardDef::LoadFromFile(path, GetTestContent()), std::runtime_error);
}

// Otherwise saving one changed cell in the editor would rewrite the whole file.
TEST_F(LevelFileTest, EveryLevelOfTheGameIsWrittenAsItStands) {
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder::Demo().GetRoot() / "levels")) {
        const std::string text = ReadWholeFile(file.path()).value();
        EXPECT_EQ(WriteLevelFile(ParseJsonOrThrow(text).as_object()), text) << file.path();
        ++count;
    }
    EXPECT_GT(count, 0);
}

}  // namespace
