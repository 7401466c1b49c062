#include "battle/board/rules/powers/GemOperations.h"

#include "battle/board/rules/battle/PrototypePuzzleBoard.h"
#include "battle/board/rules/powers/GemGathering.h"
#include "battle/board/tables/GemData.h"
#include "battle/board/tables/GemModifierData.h"
#include "support/BoardFixture.h"
#include "support/TextTables.h"

namespace {

using testing::ElementsAre;

class GemOperationsTest : public BoardFixture {
protected:
    GemOperationsTest() {
        GemDataManager::Instance().LoadText(R"([{"GemID": "R", "BlockColor": "Red", "DisplayName": "Fist"},
                                                {"GemID": "B", "BlockColor": "Blue"}])");
        GemModifierDataManager::Instance().LoadText(R"([
            {"GemModifierID": "Multiplier", "ValidGemIDs": " R,, B", "AffectedPlayer": "Owner",
             "Texture1": "x<multiplier>", "Texture2": "theirs"},
            {"GemModifierID": "Immobile", "ValidGemIDs": "R"},
            {"GemModifierID": "Heal", "ValidGemIDs": "R"},
            {"GemModifierID": "Countdown", "ValidGemIDs": "R"}])");
    }

    /// Runs one operation in the player's turn, which must go on after it.
    void Do(const std::function<void(GemOperations)>& operation) {
        BeginTurn();
        std::optional<Outcome> outcome;
        operation(GemOperations(*game, Completion([&](Outcome how) { outcome = how; })));
        game->RunToEnd();
        EXPECT_EQ(outcome, Outcome::Done);
        EXPECT_EQ(game->GetPuzzleState(), PZGame::PuzzleState::Play);
        EXPECT_EQ(game->GetTurnCount(), 0);
    }

    const TextTables tables;
};

TEST_F(GemOperationsTest, DoneComesOnceThePiecesHaveFallenAndTheEndingIsKnown) {
    keys = {{"useGoals", true}, {"goalCount", 1}, {"goal0_gemType", "Red"}, {"goal0_gemCount", 1}};
    Start({"BGG", "RYY", "KPW"});
    BeginTurn();
    Picture seen;
    PZGame::Ending ending{};
    const Completion done([&](Outcome) {
        seen = Draw();
        ending = game->GetEnding();
    });
    GemOperations(*game, done).DestroyGems(Board().GetCellsOf(GemType::Red));
    game->RunToEnd();
    EXPECT_THAT(seen, ElementsAre(".GG", "BYY", "KPW"));
    EXPECT_EQ(ending, PZGame::Ending::Won);
    EXPECT_TRUE(game->IsReady());
}

TEST_F(GemOperationsTest, AnAreaWithoutAPairOfItsOwnIsShuffledToo) {
    Start({"RGBKP", "YYWWW", "YYWWW"});
    Do([](GemOperations it) { it.ShuffleAreas({GetRowCells(0)}); });
    EXPECT_NE(Draw()[0], "RGBKP");
    EXPECT_TRUE(std::ranges::is_permutation(Draw()[0], std::string("RGBKP")));
}

TEST_F(GemOperationsTest, EveryOperationActsAndEndsItsMove) {
    const std::vector<std::pair<std::function<void(GemOperations)>, Picture>> cases = {
        {[this](GemOperations it) { it.DestroyGems(Board().GetCellsOf(GemType::Red)); }, {"..B", "BGG", "YY|"}},
        {[](GemOperations it) { it.DestroyGems(GetColumnCells(0) | GetColumnCells(7)); }, {".GB", ".RG", ".Y|"}},
        {[](GemOperations it) { it.DestroyGems(GetRowCells(2)); }, {"...", "RG.", "BR."}},
        {[](GemOperations it) { it.SwapColors(GetColumnCells(2), GemType::White); }, {"RGW", "BRW", "YY|"}},
        {[](GemOperations it) { it.DestroyGems({}); }, {"RGB", "BRG", "YY|"}},
        {[](GemOperations it) {
             it.SwapLines({GetRowCells(0), GetRowCells(1), GetRowCells(2)});
         },
         {"BRG", "YY|", "RGB"}},
    };
    for (const auto& [operation, expected] : cases) {
        Start({"RGB", "BRG", "YY|"});
        bool isDone = false;
        operation(GemOperations(*game, Completion([&](Outcome how) { isDone = how == Outcome::Done; })));
        game->RunToEnd();
        EXPECT_TRUE(isDone);
        EXPECT_EQ(Draw(), expected);
    }
}

TEST_F(GemOperationsTest, AnOperationThatIsStoppedSaysSo) {
    Start({"RGB", "BRG", "YY|"});
    std::optional<Outcome> outcome;
    GemOperations(*game, Completion([&](Outcome how) { outcome = how; })).DestroyGems(Board().GetCells());
    game->StopGame();
    Completion::DeliverDropped();
    EXPECT_EQ(outcome, Outcome::Dropped);
}

TEST_F(GemOperationsTest, ModifiersLieOnlyOnTheirGemsAndCountForTheirOwner) {
    Start({"RRR", "GBG", "YYP"});
    Do([](GemOperations it) { it.ModifyGems(GetColumnCells(0), {0, GemModifier::Multiplier, 3}); });
    EXPECT_EQ(Board().GetModifiedGems(GemModifier::None), CellSet::Of(At("A1")));
    BlockAt("B1")->SetGemModifier(GemModifier::Multiplier, 5, {}, 1);
    BlockAt("C1")->SetGemModifier(GemModifier::Heal, 10, 40, 0);
    Do([this](GemOperations it) { it.AddToGemCounters(Board().GetModifiedGems(GemModifier::Multiplier, 1), -9); });
    EXPECT_EQ(BlockAt("B1")->counter, 2);
    EXPECT_EQ(Board().GetBlockCount(Board().FindBlocks(GemType::Red), true), 3 + 1 + 1);

    Tap("A1");
    const GemMatch& match = *game->GetMatchList()[0];
    EXPECT_EQ(match.GetGemCount(), 3 + 1 + 1);
    EXPECT_THAT((std::array{match.CalculateDamage(0), match.CalculateDamage(1), match.CalculateDamage(2)}),
                ElementsAre(3, 1, 0));
    EXPECT_EQ(match.CalculateHealing(2), 40);
}

TEST_F(GemOperationsTest, RandomPicksFollowTheScript) {
    Start({"RRR", "RRR", "YYP"});
    game->GetScript().QueueForcePickGridCell(At("C2"));
    EXPECT_EQ(GemOperations::PickRandom(*game, Board().GetCells(), 1), CellSet::Of(At("C2")));
}

TEST_F(GemOperationsTest, SwappedLinesLeaveHolesAndTheirPartnersAlone) {
    Start({"RGB", "Y#P", "KWW"});
    Do([](GemOperations it) { it.SwapLines({GetRowCells(1), GetRowCells(0)}); });
    EXPECT_THAT(Draw(), ElementsAre("YGP", "R#B", "KWW"));
}

TEST_F(GemOperationsTest, AnImmobileGemCannotBeSwapped) {
    options.gameMode = GameMode::Swap2ToMatch3;
    Start({"BRR", "RBB", "GYP"});
    BlockAt("A2")->SetGemModifier(GemModifier::Immobile);
    EXPECT_TRUE(game->GetPossibleMoves().empty());
}

TEST_F(GemOperationsTest, ShufflesStayInTheirAreaAndOutOfHoles) {
    Start({"RGB", "Y#P", "RKW", "GBB"});
    Do([](GemOperations it) { it.ShuffleAreas({GetColumnCells(0)}); });
    std::string column;
    for (const std::string& row : Draw()) column += row[0];
    EXPECT_THAT(column, testing::HasSubstr("RR"));
    EXPECT_EQ(Draw()[2].substr(1), "KW");
    Do([](GemOperations it) { it.RandomizeBlocks(); });
    EXPECT_EQ(Board().GetOccupiedCells(), Board().GetInsideCells());
}

TEST_F(GemOperationsTest, GatheringBringsAColorTogetherAndLosesNothing) {
    Start({"RGBR", "BY*G", "RPKR"});
    const std::vector<CellIndex> region = GemGathering::GetConnectedGridCellsForGatherGems(*game, At("B2"));
    EXPECT_EQ(region.size(), 11u);
    GemGathering::CollectBlocks(*game, Board().GetCellsOf(GemType::Red), region);
    const CellSet reds = Board().GetCellsOf(GemType::Red);
    EXPECT_EQ(CellSet::Of(At("B2")).Flood(reds).GetCount(), 4);
    EXPECT_TRUE(Board().GetEmptyCells().IsEmpty());
}

TEST_F(GemOperationsTest, AModifierIsDescribedAndPictured) {
    Start({"RRR", "GBG", "YYP"});
    BlockAt("A1")->SetGemModifier(GemModifier::Immobile, "Slam", GemType::Red, 0);
    const auto describe = [&](const char* text) {
        return GemModifierData::ParseDescription(
            *BlockAt("A1"), text, [](auto script, auto value) { return fmt::format("{}.{}", script, value); });
    };
    EXPECT_EQ(describe("<GemModifierParam2> x<Counter> <GetTriggerScriptParam(GemModifierParam1, val2)>!"),
              "Fist x3 Slam.val2!");
    EXPECT_EQ(describe("<GetTriggerScriptParam(a)>"),
              "[GetTriggerScriptParam error - too few parameters (requires 2)]");

    const GemModifierData& multiplier = *GemModifierDataManager::GetDataByModifier(GemModifier::Multiplier);
    EXPECT_EQ(multiplier.GetTexturePath(0, 3), "UI/x3");
    EXPECT_EQ(multiplier.GetTexturePath(1, 3), "UI/theirs");
    EXPECT_EQ(multiplier.GetTexturePath(-1, 3), std::nullopt);
}

TEST(PrototypePuzzleBoardTest, AFakeMatchStaysOnTheBoard) {
    PrototypePuzzleBoard board;
    BoardRandom random(1);
    board.gems[0][0] = board.gems[3][0] = ProtoGemEnum::Red;
    board.gems[6][6] = ProtoGemEnum::Blue;
    EXPECT_THAT(board.GetFakeMatch(ProtoGemEnum::Red, random), ElementsAre(CellAt(0, 2), CellAt(0, 3), CellAt(0, 4)));
    EXPECT_THROW(board.GetFakeMatch(ProtoGemEnum::Blue, random), std::runtime_error);
}

}  // namespace
