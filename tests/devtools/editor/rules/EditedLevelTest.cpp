#include "devtools/editor/rules/EditedLevel.h"

#include "core/tables/ContentFolder.h"
#include "core/util/Strings.h"
#include "devtools/editor/rules/CheckedLevel.h"
#include "devtools/editor/rules/EditHistory.h"
#include "devtools/editor/rules/FallingPieces.h"
#include "devtools/editor/rules/GoalCheck.h"
#include "engine/files/ReadFile.h"
#include "support/BoardFixture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class EditedLevelTest : public BoardFixture {
protected:
    EditedLevelTest() { legend['S'] = {{"_objectprefab", "Prefabs_DW/Battle/Blocks/Test_Slab"}}; }

    EditedLevel Edit(const Picture& picture) const { return EditedLevel::Read(WriteJson(MakeLevel(picture))); }
    static std::shared_ptr<const LevelBoardDef> ReadAgain(const EditedLevel& level) {
        return LevelBoardDef::Deserialize(level.Write(), content);
    }
    static const BlockTemplate& Block(std::string_view name) { return *content.FindBlockTemplate(name); }
    /// The pieces by their cells, such as "A1 Block_Red".
    static std::vector<std::string> ListBlocks(const EditedLevel& level) {
        std::vector<std::string> blocks;
        for (const CellIndex cell : level.GetCells()) {
            if (const BlockTemplate* block = level.FindBlock(cell, content))
                blocks.push_back(PZGameGridCell::GetGridCellString(cell) + " " + block->name);
        }
        return blocks;
    }

    static inline const BoardContent& content = GetTestContent();
};

std::vector<std::string> ReadLevels() {
    std::vector<std::string> texts;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder::Demo().GetRoot() / "levels"))
        texts.push_back(ReadWholeFile(file.path()).value());
    return texts;
}

TEST_F(EditedLevelTest, EveryLevelOfTheGameGoesThroughUnchanged) {
    const std::vector<std::string> levels = ReadLevels();
    ASSERT_THAT(levels, testing::Not(IsEmpty()));
    for (const std::string& text : levels) EXPECT_EQ(EditedLevel::Read(text).Write(), text);
}

TEST_F(EditedLevelTest, NothingIsWrongWithTheLevelsOfTheGame) {
    for (const std::string& text : ReadLevels())
        EXPECT_THAT(CheckedLevel::Read(text, content).FindProblems(), IsEmpty()) << text;
}

TEST_F(EditedLevelTest, AChangedCellChangesOnlyItsLine) {
    for (const std::string& text : ReadLevels()) {
        EditedLevel level = EditedLevel::Read(text);
        ASSERT_TRUE(level.PaintBlock(Block("Block_Chest"), At("B2"), content));
        std::vector<std::string> before = Split(text, '\n');
        std::vector<std::string> after = Split(level.Write(), '\n');
        std::erase_if(after, [&](const std::string& line) { return std::ranges::count(before, line) > 0; });
        EXPECT_EQ(after.size(), 1) << text;
    }
}

TEST_F(EditedLevelTest, CellsStayInPlaceWhenTheBoardChangesItsSize) {
    EditedLevel level = Edit({"R..", ".B.", "..G"});
    level.Resize(5, 4, content);
    EXPECT_THAT(ListBlocks(level), ElementsAre("A1 Block_Red", "B2 Block_Blue", "C3 Block_Green"));
    EXPECT_EQ(ReadAgain(level)->cells[At("C3")].block, &Block("Block_Green"));
    ASSERT_TRUE(level.PaintBlock(Block("Test_Slab"), At("C1"), content));
    level.Resize(3, 3, content);
    EXPECT_EQ(level.Write(), Edit({"R..", ".B.", "..G"}).Write());
}

TEST_F(EditedLevelTest, PaintingMakesRoomAndRefusesWhatSticksOut) {
    EditedLevel level = Edit({"RB.", "#..", "..."});
    const int width = Block("Test_Slab").width;
    ASSERT_GT(width, 1);
    EXPECT_FALSE(level.PaintBlock(Block("Test_Slab"), At("C1"), content));
    EXPECT_TRUE(level.PaintBlock(Block("Test_Slab"), At("A1"), content));
    EXPECT_THAT(ListBlocks(level), ElementsAre("A1 Test_Slab"));
    EXPECT_TRUE(level.PaintBlock(Block("Block_Red"), At("B1"), content));
    EXPECT_THAT(ListBlocks(level), ElementsAre("B1 Block_Red"));
    EXPECT_TRUE(level.PaintBlock(Block("Block_Red"), At("A2"), content));
    EXPECT_EQ(level.GetGround(At("A2")), GridCellType::Inside);
    EXPECT_THAT(ReadAgain(level)->warnings, IsEmpty());
}

TEST_F(EditedLevelTest, AStrokeOfTheEraserTakesOneKindOfThing) {
    legend['m'] = {{"_objectprefab", "Block_Red"}, {"_Block_startingCounter", 2}, {"_prefab", "GridCell_Wall"}};
    EditedLevel level = Edit({"mm#", "...", "..."});
    auto mode = EditedLevel::EraseMode::None;
    EXPECT_TRUE(level.Erase(At("A1"), mode, content));
    EXPECT_FALSE(level.Erase(At("A1"), mode, content));
    EXPECT_TRUE(level.Erase(At("B1"), mode, content));
    EXPECT_FALSE(level.Erase(At("C1"), mode, content));
    mode = EditedLevel::EraseMode::None;
    EXPECT_TRUE(level.Erase(At("A1"), mode, content));
    EXPECT_THAT(level.cells[At("A1")], IsEmpty());
    EXPECT_TRUE(level.Erase(At("C1"), mode, content));
    EXPECT_EQ(level.GetGround(At("C1")), GridCellType::Inside);
}

TEST_F(EditedLevelTest, PiecesMoveTogetherOrNotAtAll) {
    EditedLevel level = Edit({"RB.", "S..", "..."});
    EXPECT_FALSE(level.Move(level.GetCells(), {0, 2}, content));
    EXPECT_FALSE(level.Move(CellSet::Of(At("C3")), {0, -1}, content));
    EXPECT_TRUE(level.Move(CellSet::OfArea(0, 0, 2, 1), {1, 0}, content));
    EXPECT_THAT(ListBlocks(level), ElementsAre("B1 Block_Red", "C1 Block_Blue", "A2 Test_Slab"));
    EXPECT_TRUE(level.Move(CellSet::Of(At("B1")), {0, 1}, content));
    EXPECT_THAT(ListBlocks(level), ElementsAre("C1 Block_Blue", "B2 Block_Red"));
}

TEST_F(EditedLevelTest, WhatFallsIsReadBackAsItWasSet) {
    EditedLevel level = EditedLevel::MakeNew();
    const BlockTemplate& crate = Block("Block_Crate");
    EXPECT_TRUE(FallingPieces::SetWeight(level, *ReadAgain(level), 0, crate, 5));
    FallingPieces::SetLimit(level, crate, FallingPieces::Limit::InLevel, 7);
    const std::vector<FallingPieces::Kind> kinds = FallingPieces::Find(*ReadAgain(level), {0, 1});
    ASSERT_EQ(kinds.size(), 6);
    EXPECT_EQ(kinds.back().block, &crate);
    EXPECT_EQ(kinds.back().weight, 5);
    EXPECT_EQ(kinds.back().maxSpawnsPerLevel, 7);
    EXPECT_FLOAT_EQ(kinds.back().percentage, 25);

    for (const FallingPieces::Kind& kind : kinds) {
        const bool isLast = kind.block == &crate;
        EXPECT_EQ(FallingPieces::SetWeight(level, *ReadAgain(level), 0, *kind.block, 0), !isLast);
    }
    FallingPieces::SetLimit(level, crate, FallingPieces::Limit::InLevel, -1);
    EXPECT_FALSE(level.common.contains("spawnLimits"));
}

TEST_F(EditedLevelTest, AGoalThatCannotBeMetSaysWhy) {
    const std::tuple<JsonObject, const char*> cases[] = {
        {{{"goalType", "ClearPieces"}, {"gemType", "Red"}, {"gemCount", 2}}, ""},
        {{{"goalType", "ClearPieces"}, {"gemType", "Red"}, {"gemCount", 3}},
         "not enough Red blocks will be spawned (2/3)"},
        {{{"goalType", "ClearPieces"}, {"gemType", "Red"}, {"gemCount", -1}}, ""},
        {{{"goalType", "ClearPieces"}, {"gemType", "Green"}, {"gemCount", -1}}, "no Green pieces are spawned"},
        {{{"goalType", "ClearPieces"}, {"gemType", "Blue"}, {"gemCount", -1}}, "infinite # of Blue pieces"},
        {{{"goalType", "ClearPieces"}, {"gemType", "Blue"}, {"gemCount", 900}}, ""},
        {{{"goalType", "ClearPieces"}}, "gemType is not set"},
        {{{"goalType", "ClearPieces"}, {"gemType", "Power_ClearArea"}, {"gemCount", 3}}, ""},
        {{{"goalType", "ClearPieces"}, {"gemType", "Power_ClearArea"}}, "greater than 0 for power pieces"},
        {{{"goalType", "ClearTiles"}, {"tileName", "GridCell_Wall"}, {"tileCount", 0}}, "tileCount is zero"},
        {{{"goalType", "ClearTiles"}, {"tileName", "GridCell_Wall"}, {"tileCount", 1}}, "not enough GridCell_Wall"},
        {{{"goalType", "UsePowerPieces"}, {"powerPieceType", "LineClear"}}, "powerPieceCount"},
        {{{"goalType", "ScorePoints"}}, ""},
    };
    Spawn({"Block_Blue"});
    EditedLevel level = Edit({"R..", ".R.", "..."});
    for (const auto& [goal, fault] : cases) {
        level.goals = {goal};
        const PZGame trial(ReadAgain(level), {});
        const std::optional<GoalFault> found = ValidateGoal(trial, 0);
        EXPECT_EQ(found.has_value(), *fault != 0) << goal;
        EXPECT_THAT(found ? found->report : "", testing::HasSubstr(fault));
    }
}

TEST(EditHistoryTest, StepsLeadBackAndForwardUntilTheNextEdit) {
    EditHistory history("0");
    for (int edit = 1; edit <= 150; ++edit) history.Record(std::to_string(edit));
    history.Record("150");
    int steps = 0;
    for (; history.CanUndo(); ++steps) history.Undo();
    EXPECT_EQ(steps, EditHistory::MAX_UNDO_LEVELS);
    EXPECT_EQ(history.GetText(), "50");
    history.Redo();
    EXPECT_EQ(history.GetText(), "51");
    history.Record("other");
    EXPECT_FALSE(history.CanRedo());
    history.Undo();
    EXPECT_EQ(history.GetText(), "51");
}

}  // namespace
