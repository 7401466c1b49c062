#include "battle/fight/rules/abilities/ScriptFixture.h"
#include "inventory/tables/ConsumableData.h"

namespace {

using enum GemModifier;

/// Keeps the answer to each stamp sequence for the test to give.
struct SlowStage : FightStage {
    void ShowStamps(const MoveStamps& shown, Completion answer) override {
        stamps.push_back(shown);
        done = std::move(answer);
    }
    void ShowComputerPick(const MoveSelection&, Completion answer) override {
        ++pickCount;
        answer.Done();
    }

    std::vector<MoveStamps> stamps;
    Completion done;
    int pickCount = 0;
};

class MoveRunnerTest : public ScriptFixture {
protected:
    MoveRunnerTest() { StartFight(); }

    /// Marks a gem as the demo's countdown move does at its first level, but with a script of the test's.
    void Plant(std::string_view cell, GemModifier modifier, int owner) {
        TriggerScriptDataManager::Instance().LoadText(R"([{"ID": "Bang", "a0": "DamageSelf", "a3": "70", "b0": "5"}])");
        BlockAt(cell)->SetGemModifier(modifier, 2, "Bang", owner, std::make_shared<AbilityItem>("Move_diva_2"));
        TakeSnapshot();
    }

    SlowStage stage;
};

TEST_F(MoveRunnerTest, AScriptActsOnceItsStampsHaveLandedOrWereDropped) {
    fight->cues.SetStage(&stage);
    Run(runner->Run(&Me(), &MakeMove("DestroyNumColorGems 9 Black")));
    ASSERT_EQ(stage.stamps.size(), 1u);
    EXPECT_EQ(stage.stamps[0].cells, CellSet::Of(At("C3")) | CellSet::Of(At("B4")));
    EXPECT_EQ(DescribeChanges(), "");

    stage.done = {};
    Completion::DeliverDropped();
    Continue();
    EXPECT_EQ(DescribeChanges(), "B4 gone;C3 gone;");
    EXPECT_EQ(running.GetState(), RoutineState::Finished);
    EXPECT_FALSE(game->GetMatchList().back()->isCombo);
}

TEST_F(MoveRunnerTest, TheOpponentsTrapsAreLaidUnseen) {
    fight->cues.SetStage(&stage);
    Run(runner->Run(&Them(), &MakeMove("ChooseGemsAndModify 2 Trap")));
    EXPECT_EQ(Board().GetModifiedGems(Trap, 1).GetCount(), 2);
    EXPECT_TRUE(stage.stamps.empty());
    EXPECT_EQ(stage.pickCount, 0);

    Run(runner->Run(&Them(), &MakeMove("ChooseGemsAndModify 2 Strike 5")));
    EXPECT_EQ(stage.pickCount, 2);
}

TEST_F(MoveRunnerTest, ASelectionIsConfirmedOnceAndMayBeEmpty) {
    Run(runner->Run(&Me(), &MakeMove("ChooseGemsByColorAndDestroy 5 Red")));
    EXPECT_EQ(runner->GetSelection()->cells.GetSelectCount(), 3);
    EXPECT_TRUE(runner->TogglePick(At("A1")));
    EXPECT_TRUE(runner->ClearPicks());
    EXPECT_TRUE(runner->ConfirmPicks());
    EXPECT_FALSE(runner->ConfirmPicks());
    EXPECT_FALSE(runner->TogglePick(At("A1")));
    Continue();
    EXPECT_EQ(running.GetState(), RoutineState::Finished);
    EXPECT_EQ(DescribeChanges(), "");
}

TEST_F(MoveRunnerTest, TheComputerFinishesASelectionThatThePlayerHandsOver) {
    Run(runner->Run(&Me(), &MakeMove("ChooseGemsByColorAndDestroy 2 Black")));
    runner->TogglePick(At("C3"));
    fight->state.playerControlTypes[0] = PlayerControlType::CPU;
    Continue();
    EXPECT_EQ(DescribeChanges(), "B4 gone;C3 gone;");
}

TEST_F(MoveRunnerTest, NobodyPicksAfterTheLastOpponentHasFallen) {
    Them().HP = 0;
    RunScript("ChooseRowAndDestroy");
}

TEST_F(MoveRunnerTest, ACountdownRunsDownInItsOwnersTurnsAndThenRunsItsScript) {
    BlockAt("B2")->SetGemModifier(None);
    BlockAt("C2")->SetGemModifier(None);
    Plant("D1", Countdown, 1);
    Run(runner->ProcessTurnStartGems(&Me()));
    EXPECT_EQ(DescribeChanges(), "");
    Run(runner->ProcessTurnStartGems(&Them()));
    EXPECT_EQ(DescribeChanges(), "D1 has their Countdown 1;");
    Run(runner->ProcessTurnStartGems(&Them()));
    EXPECT_EQ(DescribeChanges(), "D1 gone;me -70;them -5;");
}

TEST_F(MoveRunnerTest, ATrapSpringsOnlyOnTheOtherSide) {
    Plant("A1", Trap, 0);
    Plant("B1", Trap, 1);
    Plant("C1", Trap, 1);
    Tap("A1");
    Run(runner->SpringTraps());
    EXPECT_EQ(DescribeChanges(), "A1 gone;B1 gone;me -70;them -5;");
    RunScript("ChooseGemsAndDestroy 1", "C1");
    EXPECT_EQ(Me().HP, 1000 - 2 * 70);
}

TEST_F(MoveRunnerTest, ATrapDoesNotShareItsOwnersConfusion) {
    fight->state.teams.Get(PlayerType::Opponent).currentTargets = {&Them()};
    Plant("B1", Trap, 1);
    Tap("A1");
    Run(runner->SpringTraps());
    EXPECT_EQ(Me().HP, 1000 - 70);
}

TEST_F(MoveRunnerTest, ChargeGemsChargeTheirOwnerAndWildCardsChangeAtTheStartOfATurn) {
    RunScript("ModifyAllGemsByModifier Countdown None");
    BlockAt("A4")->SetGemModifier(Charge, 2, 2, 0);
    BlockAt("B3")->SetGemModifier(Charge, 2, 2, 1);
    BlockAt("C4")->SetGemModifier(RandomColor);
    TakeSnapshot();
    Run(runner->ProcessTurnStartGems(&Me()));
    EXPECT_THAT(DescribeChanges(), testing::MatchesRegex("C4 [A-Za-z]+;me meter 5;"));
}

TEST_F(MoveRunnerTest, AMarkKeepsTheLevelThatItsMoveHad) {
    Me().IncreaseAbilityLevel(GemType::Yellow, 4);
    AbilityState move = *Me().AbilitySet[0];
    move.Item.Form = AbilityDataManager::Instance().GetData("Move_boogie_1");
    Run(runner->Run(&Me(), &move));
    Me().IncreaseAbilityLevel(GemType::Yellow, -4);
    const CellSet marked = Board().GetModifiedGems(Multiplier) - CellSet::Of(At("A2"));
    EXPECT_EQ(Board().GetBlock(marked.GetFirst())->GetModifier()->move->AbilityLevel(), 5);
}

TEST_F(MoveRunnerTest, TheDemosRowsCanAllRunAndOnlyKickOutsAreDefensive) {
    const auto check = [](const AbilityData& move, bool isPassive) {
        EXPECT_EQ(move.Defensive, move.TriggerScript().starts_with("Kickout")) << move.ID;
        for (const TriggerRange& range : move.triggerScriptData->GetVariant(0).TriggerVals) {
            const std::string id = GetOr(range.MaxVal, std::string());
            EXPECT_TRUE(id.empty() || TriggerScriptLookup::GetTriggerScript(id, isPassive, false)) << move.ID;
        }
    };
    for (const AbilityData* move : AbilityDataManager::Instance().GetDatabase()) check(*move, false);
    for (const AbilityData* move : PassiveAbilityDataManager::Instance().GetDatabase()) check(*move, true);
    for (const ConsumableData* row : ConsumableDataManager::Instance().GetDatabase()) {
        EXPECT_EQ(row->GetTriggerScript()->script == nullptr, row->ID.find("Match_") != std::string::npos) << row->ID;
    }
}

}  // namespace
