#include "battle/board/rules/powers/PowerClears.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/board/tables/GemData.h"
#include "support/BoardFixture.h"
#include "support/TextTables.h"

namespace {

using Kind = BoardChange::Kind;
using testing::ElementsAre;
using testing::Pair;

class PowerGemTest : public BoardFixture {
protected:
    /// Nine by nine in two colours, with `powers` from the middle cell E5 to the right.
    void StartAround(std::string_view powers) {
        Picture picture;
        for (int row = 0; row < 9; ++row) picture.push_back(row % 2 ? "BRBRBRBRB" : "RBRBRBRBR");
        picture[4].replace(4, powers.size(), powers);
        Start(picture);
    }

    CellSet GetDestroyedCells() const {
        CellSet cells;
        for (const BoardChange& change : GetChanges(Kind::Destroyed)) cells |= CellSet::Of(change.from);
        return cells;
    }

    void OnBlockDestroyed(const PZGameBlock& block, const Hit&) override { charges.push_back(block.GetGemType()); }

    std::vector<GemType> charges;
};

TEST_F(PowerGemTest, EachGemAndEachPairClearsItsShape) {
    const auto area = CellSet::OfArea;
    const std::vector<std::tuple<const char*, CellSet, const char*>> cases = {
        {"|", area(4, 0, 1, 9), ""},
        {"-", area(0, 4, 9, 1), ""},
        {"*", area(3, 3, 3, 3), ""},
        {"||", area(4, 0, 1, 9) | area(0, 4, 9, 1), "rocket+rocket"},
        {"*-", area(3, 0, 3, 9) | area(0, 3, 9, 3), "bomb+rocket"},
        {"**|", area(1, 1, 7, 7), "bomb+bomb"},
        {"rg", area(0, 0, 9, 9), "blender+blender"},
    };
    for (const auto& [powers, cells, combo] : cases) {
        SCOPED_TRACE(powers);
        StartAround(powers);
        Tap("E5");
        EXPECT_EQ(GetDestroyedCells(), cells);
        EXPECT_EQ(GetChanges(Kind::PowerFired).size(), 1u);
        EXPECT_EQ(Board().tallies.powerCombos.empty() ? "" : Board().tallies.powerCombos.begin()->first, combo);
    }
}

TEST_F(PowerGemTest, ALineSpreadsInStepsAndNothingFallsBeforeItsEnd) {
    StartAround("-");
    Tap("E5");
    const BoardChange fired = GetChanges(Kind::PowerFired).at(0);
    for (const BoardChange& change : GetChanges(Kind::Destroyed)) {
        EXPECT_NEAR(change.time - fired.time, std::abs(GetColumn(change.from) - 4) * fired.stepTime, 0.004);
    }
    EXPECT_GT(GetChanges(Kind::Fell).front().time, GetChanges(Kind::Destroyed).back().time);
}

TEST_F(PowerGemTest, AGemThatIsHitGoesOffOnce) {
    Start({"RBRBR",  //
           "BRBRB",  //
           "-BRB|",  //
           "BRBRB",  //
           "-BRBg"});
    Tap("A3");
    EXPECT_THAT(Draw(), ElementsAre(".....", "RBRB.", "BRBR.", "BRBR.", "-BRB."));
    EXPECT_EQ(GetChanges(Kind::PowerFired).size(), 3u);

    Start({"RBRBR", "BRBRB", "-B|B*", "BRBRB", "RBgB-"});
    Tap("A3");
    EXPECT_EQ(game->GetBlastTallies().GetPowerUsedCount(PowerEffectType::ClearColor), 1);
}

TEST_F(PowerGemTest, AColorClearTakesItsColorNearestFirst) {
    Start({"RBGB", "BGBR", "rRGB"});
    Tap("A3");
    std::vector<CellIndex> order;
    for (const BoardChange& change : GetChanges(Kind::Destroyed)) order.push_back(change.from);
    EXPECT_THAT(order, ElementsAre(At("B3"), At("A1"), At("D2"), At("A3")));
    EXPECT_EQ(GetChanges(Kind::Trail).at(0).endTime, GetChanges(Kind::Destroyed).at(0).time);
}

TEST_F(PowerGemTest, TheGemTableSaysWhichColorAColorClearTakes) {
    const TextTables tables;
    GemDataManager::Instance().LoadText(
        R"([{"GemID": "Ball", "BlockColor": "Power_ClearRed", "BlockSubColor": "Blue"}])");
    BoardContent content;
    content.ReadTables();
    Start({"RBGB", "BGBR", "rRGB"}, content);
    Tap("A3");
    EXPECT_EQ(Board().tallies.destroyed.Get(GemType::Blue), 5);
    EXPECT_EQ(Board().tallies.destroyed.Get(GemType::Red), 0);
    game = nullptr;
}

TEST_F(PowerGemTest, AColorClearThatALineSetsOffStartsAtTheFinger) {
    Start({"RBGR", "BGBG", "-BGr"});
    Tap("A3");
    EXPECT_EQ(GetChanges(Kind::Trail).at(0).to, At("A1"));
}

TEST_F(PowerGemTest, AColorClearWithAnotherGemMakesMoreOfThoseAndSetsThemOff) {
    const std::vector<std::pair<char, PowerPieceType>> cases = {{'*', PowerPieceType::AreaClear},
                                                                {'-', PowerPieceType::LineClear}};
    for (const auto& [sign, type] : cases) {
        Start({"GBYBYBG", "BYBYBYB", "YBYBYBY", "BYBYBYB", std::string("YBg") + sign + "YBG"});
        Tap("C5");
        EXPECT_EQ(Board().GetDestroyedPowerPieceCount(type), 4);
        EXPECT_EQ(Board().tallies.destroyed.Get(GemType::Green), 3);
        EXPECT_TRUE(Board().GetPowerGems().IsEmpty());
        EXPECT_EQ(game->GetTurnCount(), 1);
    }
}

TEST_F(PowerGemTest, GemsThatAShuffleStopsOnTheirWayToTheFingerGoBack) {
    Start({"RBG", "BGR", "-*B"});
    BeginTurn();
    game->Tap(At("A3"));
    game->Shuffle(false);
    game->RunToEnd();
    CellIndex shownAt = noCell;
    for (const BoardChange& change : GetChanges(Kind::Moved)) {
        if (change.piece == BlockAt("B3")->GetSerial()) shownAt = change.to;
    }
    EXPECT_EQ(shownAt, At("B3"));
}

TEST_F(PowerGemTest, ALineGemTurnsInEveryTurnFromItsSecond) {
    Start({"|RRBB", "GGYYP", "KKWWP"});
    std::string directions;
    for (const char* cell : {"B1", "D1", "E2", "C2"}) {
        Tap(cell);
        directions += Draw()[0][0];
    }
    EXPECT_EQ(directions, "||-|");
}

TEST_F(PowerGemTest, AnOldPieceThatBecomesALineGemKeepsItsDirectionAsLongAsANewOne) {
    Start({"KRRBB", "GGYYP", "KKWWP"});
    Tap("B1");
    Tap("D1");
    PowerGems::ConvertGem(*BlockAt("A1"), GemType::Power_ClearVertical, DestroyType::Ability);
    for (const char* cell : {"E2", "C2"}) {
        Tap(cell);
        EXPECT_EQ(Draw()[0][0], '|') << cell;
    }
}

TEST_F(PowerGemTest, TheReportCountsKindsFamiliesAndLengths) {
    Start({"BGY", "RRY", "-Bg"});
    Tap("A2");
    Tap("A3");
    EXPECT_THAT(game->GetBlastTallies().GetBlastedBlockInfo(),
                ElementsAre(Pair("Blue", 1), Pair("Green", 1), Pair("Power_ClearColor", 1), Pair("Power_ClearGreen", 1),
                            Pair("Power_ClearHorizontal", 1), Pair("Power_ClearLine", 1), Pair("Red", 2)));
    EXPECT_THAT(game->GetBlastTallies().GetBlastedComboInfo(), ElementsAre(Pair("1", 1), Pair("2", 1)));
}

TEST_F(PowerGemTest, OnlyWhatIsReallyDestroyedChargesThePlayersPower) {
    Start({"BGY", "RRY", "KBG"});
    PowerGems::ConvertGem(*BlockAt("A3"), GemType::White, DestroyType::Ability);
    PowerGems::SpawnPowerGem(*game, GemType::Power_ClearArea, At("C3"));
    game->RunToEnd();
    BeginTurn();
    game->Tap(At("A2"));
    EXPECT_THAT(charges, ElementsAre(GemType::Red, GemType::Red));
}

TEST_F(PowerGemTest, ABonusTrailMakesAPowerGemWhenItArrives) {
    Start({"RBG", "BGR", "GRB"});
    GemMatch& match = game->NewMatch();
    game->StartRoutine(PowerClears::PlayBonusTrail(game.get(), At("B3"), GemType::Power_ClearHorizontal, &match));
    EXPECT_EQ(Draw()[2], "GRB");
    game->RunToEnd();
    EXPECT_EQ(Draw()[2], "G-B");
    EXPECT_EQ(match.GetCells(), CellSet::Of(At("B3")));

    game->StartRoutine(PowerClears::SetOffInTurn(game.get(), {BlockAt("A1"), BlockAt("B3")}, &match));
    game->RunToEnd();
    EXPECT_THAT(Draw(), ElementsAre("RBG", "BGR", "..."));
}

TEST_F(PowerGemTest, APowerUpSweepsOneWay) {
    Start({"RBG", "BGR", "GRB"});
    game->StartRoutine(PowerClears::SweepLine(game.get(), At("A2"), PowerEffectType::ClearHorizontal));
    game->SettleAndKeepTurn();
    game->RunToEnd();
    EXPECT_THAT(Draw(), ElementsAre("...", "RBG", "GRB"));
    EXPECT_EQ(game->GetTurnCount(), 0);
}

}  // namespace
