#include "battle/fight/rules/FightRules.h"
#include "battle/fight/rules/abilities/ScriptFixture.h"
#include "battle/fight/rules/abilities/computer/AILevelData.h"
#include "battle/fight/rules/abilities/computer/CellChoice.h"
#include "battle/fight/rules/abilities/computer/MoveScorer.h"
#include "support/FightFixture.h"

namespace {

using enum GemModifier;
using testing::ElementsAre;

constexpr int base = 10'000'000;

class MoveScorerTest : public ScriptFixture {
protected:
    MoveScorerTest() { StartFight(5); }

    int Rate(std::string_view line) { return MoveScorer::Rate(*fight, Me(), MakeMove(line)); }
    std::string PickFor(std::string_view line) {
        fight->state.playerControlTypes[0] = PlayerControlType::CPU;
        TakeSnapshot();
        RunScript(line);
        return DescribeChanges();
    }
};

TEST_F(MoveScorerTest, FormulasRankWhatIsUsefulAboveDamage) {
    const std::pair<const char*, int> cases[] = {
        {"DealDamage 40", 40},
        {"DamageSelf 1", -base},
        {"DoDamageToBoth 2000 1000", 0},
        {"DoDamageBasedOnGemCountOfColor 10 Green", 40},
        {"ChanceToCauseBleed 1 1 1", 4 * base},
        {"ChangeGemDamageByColor White 20 2", 0},
        {"ChangeModStrength Heal -2", base - 2},
        {"ChangeModStrength Heal 2", 0},
        {"SkipNumberOfTurns Opponent 2", 2 * base},
        {"SkipNumberOfTurns Opponent 500", std::numeric_limits<int>::max()},
        {"RandomSwapRow 2", base + 8},
        {"ForceTag", 0},
        {"GenericPin", 3 * base},
        {"ReshuffleGemBoard", 0},
        {"GenerateColorMP 2 Yellow", base + 2},
        {"GenerateColorMP 3 Yellow", 2 * base + 3},
        {"GenerateColorMP 3 Red", 0},
        {"ChangeMPByColorForHeal 3 Yellow 10 2", base + 2 + 20},
        {"ChangeMPByColorForHeal -4 Yellow 10 2", 0},
        {"ShuffleGemBoardGrid 2", 0},
    };
    for (const auto& [line, priority] : cases) EXPECT_EQ(Rate(line), priority) << line;
}

TEST_F(MoveScorerTest, BoardScriptsAreRankedByWhatTheirGemsAreWorth) {
    const int red = FightRules::GetGemDamage(Me(), GemType::Red);
    EXPECT_EQ(Rate("DestroyNumColorGems 9 Red"), 3 * red);
    EXPECT_EQ(Rate("DestroyNumColorGems 9 White"), 0);
    const std::pair<const char*, const char*> betterAndWorse[] = {
        {"ChooseRowAndDestroy 2", "ChooseRowAndDestroy 1"},
        {"ChooseGemsAndModify 2 Multiplier 3", "ChooseGemsAndModify 2 Multiplier 2"},
        {"ModifyRandomArea 3 3 Injured", "ModifyRandomArea 1 1 Injured"},
        {"ModifyRowIndex 2 Directional_Cross", "ModifyRowIndex 2 Directional_Vertical"},
        {"ChooseGemsAndSwapColor 2 Yellow", "ChooseGemsAndSwapColor 2 Purple"},
    };
    for (const auto& [better, worse] : betterAndWorse) EXPECT_GT(Rate(better), Rate(worse)) << better;
}

TEST_F(MoveScorerTest, APinIsNotWastedWhereATapWouldWinAndAKickOutIsUrgentAtTheLastCount) {
    Them().HP = 2 * FightRules::GetGemDamage(Me(), GemType::Red);
    EXPECT_EQ(Rate("GenericPin"), 0);
    Me().hold = {.pinnedCounter = 2, .pinnedGemCount = 500};
    EXPECT_EQ(Rate("KickoutAndGainHealth 7"), 7);
    Me().hold.pinnedCounter = 1;
    EXPECT_EQ(Rate("KickoutAndGainHealth 7"), base + 7);
}

TEST_F(MoveScorerTest, AFinisherWaitsForTheOtherMovesUnlessItFloorsTheTarget) {
    const AbilityState finisher(AbilityItem("Move_comet_5"), {});
    Them().HP = finisher.Item.Damage() + 1;
    EXPECT_GE(MoveScorer::Rate(*fight, Me(), finisher), finisher.Item.Damage());
    Me().AbilitySet[0]->CostFilled = 6;
    EXPECT_EQ(MoveScorer::Rate(*fight, Me(), finisher), 0);
    --Them().HP;
    EXPECT_GT(MoveScorer::Rate(*fight, Me(), finisher), 3 * base);
}

TEST_F(MoveScorerTest, ThePicksServeTheMove) {
    EXPECT_EQ(PickFor("ChooseGemsAndModify 1 Multiplier 2"), "A1 has my Multiplier 2;");
    EXPECT_THAT(PickFor("ChooseGemsByColorAndSwapColor 1 Purple/Black"), "C4 Black;");
    EXPECT_THAT(PickFor("ChooseGemsByColorAndSwapColor 1 Yellow/Black"),
                testing::AnyOf("A4 Black;", "B3 Black;", "C2 Black;"));
    BlockAt("D4")->SetGemModifier(Directional_Cross, {}, {}, 0);
    EXPECT_THAT(PickFor("ChooseGemsByColorAndDestroy 1 Blue"), testing::HasSubstr("D4 gone;"));

    StartFight(5);
    EXPECT_THAT(PickFor("ChooseModifiedGemAndDestroy 2"), "C2 gone;D2 gone;");
}

TEST_F(MoveScorerTest, ATrapGoesWhereTheTargetWillTapAndAStrikeGemWhereNobodyWill) {
    // The red row is the best tap, and leaves the purple corner to the target.
    for (const char* cell : {"D3", "D4"}) BlockAt(cell)->ChangeGemType(GemType::Purple);
    BlockAt("C1")->ChangeGemType(GemType::Red);
    BlockAt("D1")->ChangeGemType(GemType::Red);
    EXPECT_THAT(PickFor("ChooseGemsAndModify 1 Trap"), testing::MatchesRegex("(C4|D3|D4) has my Trap 1;"));
    EXPECT_THAT(PickFor("ChooseGemsAndModify 1 Immobile"), testing::MatchesRegex("(C4|D3|D4) has my Immobile 3;"));
    EXPECT_THAT(PickFor("ChooseGemsAndModify 1 Strike 5"), testing::MatchesRegex("(A3|A4|B3|B4|C3) has my Strike 5;"));
    EXPECT_EQ(CellChoice::Calc2MatchPriority(Board(), At("C1")), 25);
}

class AILevelTest : public testing::Test {
protected:
    /// The user's comet faces a wrestler whom he beats, a neutral one, and one who beats him.
    PlayerState& Start(const char* row) {
        AILevelDataManager::Instance().LoadText(fmt::format(R"([{{"AILevel": "1", {}}}])", row));
        teams.emplace(FightFixture::MakeTeam({"comet"}, 1), FightFixture::MakeTeam({"oma", "diva", "chef"}),
                      CombatConditions());
        for (const auto& [index, health] : {std::pair(1, 50), {2, 10}, {3, 90}}) teams->AllPlayers[index]->HP = health;
        return *teams->AllPlayers[0];
    }
    int Choose() {
        const PlayerState* target =
            AILevelData::GetAITargetingPlayerState(*teams->AllPlayers[0], teams->Get(PlayerType::Opponent).players);
        return target ? target->allPlayersIndex : -1;
    }
    void Give(int index, TargetingEffectInfo::Types effect) {
        teams->AllPlayers[index]->statusEffects.AddTargetingEffect(effect);
    }

    const DemoTables tables;
    std::optional<BattleTeams> teams;
};

TEST_F(AILevelTest, TheHighestPriorityChoosesTheTarget) {
    const std::pair<const char*, int> cases[] = {
        {R"("Targeting_LowestHealth": 1)", 2},
        {R"("Targeting_HighestHealth": 9, "Targeting_LowestHealth": 1)", 3},
        {R"("Targeting_RPSWeakness": 9, "Targeting_LowestHealth": 1)", 1},
        {R"("Targeting_RPSAdvantage": 1)", 3},
        {R"("LookaheadLevel": 2)", 2},
    };
    for (const auto& [row, target] : cases) {
        Start(row);
        EXPECT_EQ(Choose(), target) << row;
    }
    Start(R"("Targeting_RPSAdvantage": 9, "Targeting_LowestHealth": 1)");
    teams->AllPlayers[3]->HP = 0;
    EXPECT_EQ(Choose(), -1);
}

TEST_F(AILevelTest, ATauntDrawsTheChoiceAndStealthEscapesIt) {
    using enum TargetingEffectInfo::Types;
    const PlayerState& me = Start(R"("Targeting_LowestHealth": 1)");
    Give(2, Stealth);
    EXPECT_EQ(Choose(), 1);
    Give(3, Taunt);
    EXPECT_EQ(Choose(), 3);

    const auto& all = teams->AllPlayers;
    EXPECT_THAT(AILevelData::GetTUICharacterList(*teams, me, true), ElementsAre(all[1], all[3], all[0]));
    Give(1, Stealth);
    Give(3, Stealth);
    EXPECT_THAT(AILevelData::GetTUICharacterList(*teams, me, false), ElementsAre(all[1], all[2], all[3]));
}

TEST_F(AILevelTest, ANegativeLevelIsItsOwnDepth) {
    EXPECT_EQ(AILevelData::GetAILookaheadLevel(Start(R"("LookaheadLevel": 3)")), 3);
    for (const auto& [level, depth] : {std::pair(-3, 2), {7, 0}}) {
        const PlayerState player(PlayerType::User, FightFixture::MakeWrestler("comet", level));
        EXPECT_EQ(AILevelData::GetAILookaheadLevel(player), depth);
    }
}

}  // namespace
