#include "battle/board/rules/powers/GemModifiers.h"

#include "support/BoardFixture.h"
#include "support/DemoTables.h"

namespace {

using enum GemModifier;
using testing::ElementsAre;

class GemModifiersTest : public BoardFixture {
protected:
    const DemoTables tables;
};

TEST_F(GemModifiersTest, AGemActsOnTheBoardOnlyForThePlayerWhomItAffects) {
    struct Case {
        GemModifier modifier;
        int owner;
        Picture after;
    };
    const Picture plain = {"G..K", "BBYG", "YKPB", "PGWW"};
    const Case cases[] = {
        {Directional_Horizontal, 0, {"....", "GBYK", "YKPB", "PGWW"}},
        {Directional_Vertical, 0, {"G..K", "B.YG", "Y.PB", "P.WW"}},
        {Directional_Cross, 0, {"....", "G.YK", "Y.PB", "P.WW"}},
        {Directional_X, 0, {"....", ".B.K", "BK.G", "PGWB"}},
        {Blast, 0, {"...K", "...G", "...B", "PGWW"}},
        {Blast, 1, plain},
        {Reinforced, 1, {"GB.K", "BRYG", "YKPB", "PGWW"}},
        {Reinforced, 0, plain},
        {Immobile, 1, {"GBYK", "BRRG", "YKPB", "PGWW"}},
        {Immobile, 0, plain},
    };
    for (const auto& [modifier, owner, after] : cases) {
        Start({"GBYK", "BRRG", "YKPB", "PGWW"});
        BlockAt("B2")->SetGemModifier(modifier, {}, {}, owner);
        Tap("C2");
        EXPECT_EQ(Draw(), after) << GetEnumName(modifier) << " of player " << owner;
        EXPECT_EQ(Board().GetModifiedGems(None).IsEmpty(), modifier != Immobile || owner == 0);
    }
}

TEST_F(GemModifiersTest, OneClearSetsOffTheNextAndAMarkFallsWithItsGem) {
    Start({"GBY", "RRG", "YKP"});
    BlockAt("A2")->SetGemModifier(Directional_Horizontal, {}, {}, 0);
    BlockAt("C2")->SetGemModifier(Directional_Vertical, {}, {}, 0);
    BlockAt("A1")->SetGemModifier(Strike, 5, 5, 0);
    Tap("A2");
    EXPECT_THAT(Draw(), ElementsAre("...", "GB.", "YK."));
    EXPECT_EQ(Board().GetModifiedGems(None), CellSet::Of(At("A2")));
    EXPECT_EQ(BlockAt("A2")->counter, 5);
}

TEST_F(GemModifiersTest, AGemYieldsByItsModifier) {
    const std::tuple<GemModifier, int, GemYield> cases[] = {
        {Multiplier, 0, {3, 3}}, {Multiplier, 1, {}},  {Silenced, 1, {1, 0}},          {Silenced, 0, {}},
        {Injured, 1, {0, 1}},    {Heal, 0, {0, 1, 3}}, {HealthSteal, 0, {1, 1, 0, 3}}, {Heal, 1, {}},
    };
    Start({"RRG", "GBY", "YKP"});
    for (const auto& [modifier, owner, yield] : cases) {
        BlockAt("A1")->SetGemModifier(modifier, 3, 3, owner);
        EXPECT_EQ(GemModifiers::GetYield(*BlockAt("A1"), 0), yield) << GetEnumName(modifier) << " of player " << owner;
    }
    BlockAt("A1")->SetGemModifier(Heal, 0, 0, 0);
    EXPECT_EQ(GemModifiers::GetYield(*BlockAt("A1"), 0).healing, 0);
}

TEST_F(GemModifiersTest, ASubmissionGemRunsOutUnlessItHasNoCountdown) {
    Start({"RRG", "GBY", "YKP"});
    BlockAt("A1")->SetGemModifier(Submission, 2);
    BlockAt("B1")->SetGemModifier(Submission, 0);
    for (const GemModifier expected : {Submission, Injured}) {
        GemModifiers::CountDownSubmissionGems(Board(), {1, Injured});
        EXPECT_EQ(BlockAt("A1")->GetGemModifier(0), expected);
    }
    EXPECT_EQ(BlockAt("B1")->GetGemModifier(0), Submission);
}

TEST_F(GemModifiersTest, ALockFallsOffAfterThreeOfItsOwnersTurns) {
    Start({"RRG", "GBY", "YKP"});
    BlockAt("A1")->SetGemModifier(Immobile, {}, {}, 1);
    for (const GemModifier expected : {Immobile, Immobile, None}) {
        GemModifiers::CountDown(Board(), 0);
        EXPECT_TRUE(GemModifiers::CountDown(Board(), 1).IsEmpty());
        EXPECT_EQ(BlockAt("A1")->GetGemModifier(0), expected);
    }
}

TEST_F(GemModifiersTest, ACopyKeepsTheBansOnSpawning) {
    Spawn({"Block_Red", "Block_Blue"});
    Start({"GGG", "GGY", "YKP"});
    effects.AddBattleEffect(std::make_unique<DWBattleEffectPreventSpawn>(GemType::Red), -1, 0);
    BeginTurn();
    for (uint64_t seed = 0; seed < 5; ++seed) {
        const std::unique_ptr<PZGame> copy = game->CopyForLookAhead(seed);
        copy->Tap(At("A1"));
        copy->RunToEnd();
        EXPECT_TRUE(copy->GetBoard().GetCellsOf(GemType::Red).IsEmpty());
    }
}

}  // namespace
