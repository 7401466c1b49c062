#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"

#include <regex>
#include <set>

#include "battle/fight/rules/abilities/ScriptFixture.h"
#include "battle/fight/rules/abilities/computer/AbilityTriggerScriptPriorities.h"
#include "battle/fight/rules/abilities/computer/MoveScorer.h"
#include "inventory/tables/BoostData.h"
#include "support/LogCapture.h"

namespace {

struct Case {
    const char* line;
    /// A pattern for all that changes. Every change in it ends with ";".
    const char* changes;
    const char* picks = "";
};

// A kick-out begins with its owner pinned, and AddModifierOnMatch after the red pair was tapped.
const Case cases[] = {
    {"DealDamage 40", "them -40;"},
    {"DamageSelf 40", "me -40;"},
    {"DoDamageToBoth 40 15", "me -15;them -40;"},
    {"DoDamageBasedOnGemCountOfMod 10 Countdown", "them -10;"},
    {"DoDamageBasedOnGemCountOfColor 10 Green", "them -40;"},
    {"DoDamageBasedOnGemCountOfColor 10 White", ""},
    {"MultipliedDamageBasedOnModifiers Countdown Loot/550", "them -11;"},
    {"StealHealth 7 30", "me \\+30;them -30;"},
    {"StealHealth 7 5000", "me \\+1000;them -1000;"},
    {"Heal 40", "me \\+40;"},
    {"ChanceToCauseBleed 100 8 3", "them has -8 x3;"},
    {"ChanceToCauseBleed 0 8 3", ""},
    {"ChangeGemDamageByColor Red 20 2", "me has Red\\+20% x2;"},
    {"ChangeGemDamageByColor Red -20 2", "them has Red-20% x2;"},
    {"SkipNumberOfTurns Opponent 2", "them has stun x2;"},
    {"SkipNumberOfTurns Owner 1", "me has stun x1;"},
    {"GenericPin", "bar \\+20;"},
    {"MovePinBarByNotch 3", "bar \\+3;"},
    {"StopPinBarMovement 2", "frozen 2;"},
    {"IncreaseDamageWhilePinned 25", "me kick 25;"},
    {"KickoutAndGainHealth 40", "me \\+40;me is free;"},
    {"KickoutAndMovePinBarByNotch 3", "bar \\+3;me is free;"},
    {"KickoutAndSwapRandomGems 2 White", "(.. White;){2}me is free;"},
    {"KickoutAndSwapRandomGemsByColor 9 Black/Red", "B4 Red;C3 Red;me is free;"},
    {"GenericSubmission 50 2 None Random 3", "(.. has my Submission 3;){2}them is held 50;"},
    {"GenericSubmission 50 2 Red/Black Manual 2", "C3 Red;C3 has my Submission 2;them is held 50;", "A1 C3"},
    {"GenericSubmission 50 0 None Manual 2", ""},

    {"FillAbility 9 Yellow", "me meter 6;"},
    {"DepleteAbility 2 Yellow", "them meter 1;"},
    {"StealMPByColor 2 Yellow", "me meter 5;them meter 1;"},
    {"StealMPByColor 2 Red", ""},
    {"GenerateColorMP 2 Yellow", "me meter 5;"},
    {"ChangeMPByColorForDamageBoost -3 Yellow/Red 50 2", "me has Red\\+50% x2;me meter 0;"},
    {"ChangeMPByColorForDamageBoost -4 Yellow/Red 50 2", ""},
    {"ChangeMPByColorForHeal 2 Yellow 9 3", "me has \\+9 x3;them meter 5;"},
    {"IncreaseOwnAbilityLevel Yellow 2", "me level 2;"},
    {"DecreaseTheirAbilityLevel Yellow 2", "them level -2;"},

    {"DestroyRandomGems 3", "(.. gone;){3}"},
    {"DestroyNumColorGems 9 Black", "B4 gone;C3 gone;"},
    {"DestroyModifiedGems 1 Countdown", "[BC]2 gone;"},
    {"DestroyRowIndex 2", "(.3 gone;){4}"},
    {"DestroyRowIndex 20", ""},
    {"DestroyColumnIndex 1", "(B. gone;){4}"},
    {"DestroyRandomArea 2000000000 1", "A(.) gone;B\\1 gone;C\\1 gone;D\\1 gone;"},
    {"ChooseGemsAndDestroy 2", "A1 gone;D4 gone;", "A1 B1 B1 D4 C4"},
    {"ChooseGemsAndDestroy 0", ""},
    {"ChooseGemsByColorAndDestroy 2 Red", "D2 gone;", "C1 D2"},
    {"ChooseGemsByColorAndDestroy 2 White", ""},
    {"ChooseModifiedGemAndDestroy 1", "C2 gone;", "A1 C2"},
    {"ChooseRowAndDestroy", "(.4 gone;){4}", "C4 A1"},
    {"ChooseColumnAndDestroy 2", "(A. gone;){4}(C. gone;){4}", "C4 A1"},
    {"ChooseAreaAndDestroy 3 2", "([BCD][34] gone;){6}", "D4"},

    {"ModifyRandomGems 2 Strike 7", "(.[134] has my Strike 7;){2}"},
    {"ModifyRandomGemsByColor 9 Red/Blast", "A1 has my Blast 1;B1 has my Blast 1;"},
    {"ModifyRandomGemsByModifier 1 Heal/Block 4", "D2 has my Block 4;"},
    {"AddModifierOnMatch 2 Red/Blast", ".. has my Blast 1;"},
    {"AddModifierOnMatch 3 Red/Blast", ""},
    {"ModifyAllGemsOfColor Red Injured", "((A1|B1|D2) has my Injured 1;){3}"},
    {"ModifyAllGemsByModifier Countdown None", "B2 has no mark;C2 has no mark;"},
    {"ModifyRowIndex 0 Multiplier 3", "(.1 has my Multiplier 3;){4}"},
    {"ModifyColumnIndex 3 Silenced", "(D. has my Silenced 1;){4}"},
    {"ModifyBottomRows 2 Block 6", "(.[34] has my Block 6;){8}"},
    {"ModifyBottomRows 2000000000 Block 6", "(.. has my Block 6;){16}"},
    {"ModifyRandomArea 2 3 Immobile", "(.. has my Immobile 3;){6}"},
    {"ChooseGemsAndModify 1 Countdown 2/Effect_Bang", "C4 has my Countdown 2;", "C4"},
    {"ChooseGemsByColorAndModify 2 Black/Heal 9", "B4 has my Heal 9;", "A1 B4"},
    {"ChooseRowAndModify - Reinforced", "(.3 has my Reinforced 1;){4}", "B3"},
    {"ChooseColumnAndModify - Trap", "(B. has my Trap 1;){4}", "B3"},
    {"ChooseAreaAndModify 2 1 HealthSteal 4", "([BC]3 has my HealthSteal 4;){2}", "B3"},

    {"ChangeModStrength Multiplier 2", "A2 has my Multiplier 4;"},
    {"ChangeModStrength Heal -9", "D2 has their Heal 1;"},
    {"IncreaseCountdown Opponent 2", "C2 has their Countdown 5;"},
    {"DecreaseCountdown Both 1", "B2 has my Countdown 2;C2 has their Countdown 2;"},
    {"StealGems 9 Red", "D2 has my Heal 5;"},
    {"StealGems 2 Countdown Manual", "C2 has my Countdown 3;", "B2 C2 D2"},

    {"SwapRandomGems 13 Red", "(.. Red;){13}"},
    {"SwapRandomGemsByColor 1 Black/Red", "(B4|C3) Red;"},
    {"SwapGemColor Black Red", "B4 Red;C3 Red;"},
    {"SwapModifiedGemColor - Countdown/Red", "B2 Red;C2 Red;"},
    {"SwapModifiedGemColor 1 Countdown/Red", "[BC]2 Red;"},
    {"SwapColorRandomArea 2 2 White", "(.. White;){4}"},
    {"ChooseGemsAndSwapColor 1 Red", "C4 Red;", "A1 C4"},
    {"ChooseGemsByColorAndSwapColor 1 Black/Red", "C3 Red;", "C4 C3"},
    {"ChooseAreaAndSwapColor 1 2 White", "A3 White;A4 White;", "A4"},

    {"ReshuffleGemBoard", "(.. to ..;){9,16}"},
    {"ShuffleGemBoardGrid 1/4", "((.). to \\2.;){2,4}"},
    {"ShuffleRandomArea 3 2", "(.. to ..;){2,6}"},
    {"RandomShuffleRow 4", "(.(.) to .\\2;){5,16}"},
    {"RandomShuffleColumn 9", "((.). to \\2.;){5,16}"},
    {"RandomSwapRow 2", "((.). to \\2.;){8}"},
    {"RandomSwapColumn 2", "(.(.) to .\\2;){8}"},
    {"ChooseAreaAndShuffle 3 2", "([BCD][34] to [BCD][34];){2,6}", "C4"},
    {"ChooseShuffleRow", "(.3 to .3;){2,4}", "B3"},
    {"ChooseShuffleColumn", "(B. to B.;){2,4}", "B3"},
    {"ChooseSwapRow 3", "(.1 to .4;.2 to .1;.4 to .2;){4}", "A1 A2 A4"},
    {"ChooseSwapColumn 2", "(A. to D.;){4}(D. to A.;){4}", "D1 A1"},
};

class AbilityTriggerScriptTest : public ScriptFixture {
protected:
    void Prepare(std::string_view line, int aiLevel = 0) {
        StartFight(aiLevel);
        Me().pinned = line.starts_with("Kickout");
        if (line.starts_with("AddModifierOnMatch")) Tap("A1");
        TakeSnapshot();
    }
};

TEST_F(AbilityTriggerScriptTest, EveryScriptDoesWhatItSaysAndEnds) {
    std::set<std::string> untried;
    for (const auto family : {AbilityTriggerScript::GetCombatScripts(), AbilityTriggerScript::GetMeterScripts(),
                              AbilityTriggerScript::GetBoardScripts()}) {
        for (const AbilityTriggerScript& script : family) untried.emplace(script.name);
    }
    EXPECT_FALSE(untried.empty());

    for (const auto& [line, changes, picks] : cases) {
        SCOPED_TRACE(line);
        Prepare(line);
        RunScript(line, picks);
        const std::string changed = DescribeChanges();
        EXPECT_TRUE(std::regex_match(changed, std::regex(changes))) << changed;
        EXPECT_FALSE(game->IsBusy());
        untried.erase(Split(line, ' ')[0]);
    }
    EXPECT_THAT(untried, testing::IsEmpty());
}

TEST_F(AbilityTriggerScriptTest, TheComputerRatesEveryScriptWithoutATraceAndMakesAllItsPicks) {
    using namespace AbilityTriggerScriptPriorities;
    EXPECT_EQ(GetFormulaScorers().size() + GetBoardScorers().size(), 73u);
    for (const auto& [line, changes, picks] : cases) {
        SCOPED_TRACE(line);
        Prepare(line, 5);
        MoveScorer::Rate(*fight, Me(), MakeMove(line));
        EXPECT_EQ(DescribeChanges(), "");
        if (*picks == '\0') continue;

        fight->state.playerControlTypes[0] = PlayerControlType::CPU;
        RunScript(line);
        EXPECT_NE(DescribeChanges(), "");
    }
}

TEST_F(AbilityTriggerScriptTest, BuffsRaiseTheValuesOfAMoveButNotOfAPassive) {
    // The move is a red one.
    const std::array<const char*, 4> buffed[] = {
        {"Move_Heal_Abs", "Heal 40", "me .41;", "me .40;"},
        {"Move_Steal_Abs", "StealHealth 7 30", "me .31;them -31;", "me .7;them -7;"},
        {"Move_Destroy_Abs Red", "DestroyRandomGems 2", "(.. gone;){3}", "(.. gone;){2}"},
        {"Move_Generate_Area_Abs Red", "SwapColorRandomArea 1 2 White", "(.. White;){6}", "(.. White;){2}"},
        {"ModGem_Effect_Heal_Abs", "ModifyRowIndex 0 Heal 3", "(.1 has my Heal 4;){4}", "(.1 has my Heal 3;){4}"},
        {"Move_Submission_Dmg_Abs", "GenericSubmission 50 1 None Random", ".*held 51;", ".*held 51;"},
    };
    for (const auto& [kind, line, ofMove, ofPassive] : buffed) {
        const std::vector<std::string> words = Split(kind + std::string(" "), ' ');
        BoostData boost;
        boost.Populate({{"Type", "Trophy"},
                        {"EventAffected", "All"},
                        {"BuffType", words[0]},
                        {"BoostResultValue1", "1"},
                        {"BoostResultValue2", words[1]}});
        boosts = {&boost};
        for (const bool isPassive : {false, true}) {
            StartFight();
            AbilityState move = MakeMove(line);
            move.Item.isPassive = isPassive;
            Run(runner->Run(&Me(), &move));
            EXPECT_THAT(DescribeChanges(), testing::MatchesRegex(isPassive ? ofPassive : ofMove)) << kind;
        }
    }
}

TEST_F(AbilityTriggerScriptTest, ASecondStunProlongsTheFirst) {
    StartFight();
    RunScript("SkipNumberOfTurns Opponent 2");
    RunScript("SkipNumberOfTurns Opponent 3");
    EXPECT_EQ(DescribeChanges(), "them has stun x5;");
}

TEST_F(AbilityTriggerScriptTest, AFreeWrestlerGainsNothingByKickingOutAndAHeldOneIsNotHeldAgain) {
    StartFight();
    Them().pinned = true;
    TakeSnapshot();
    for (const char* line : {"KickoutAndGainHealth 40", "GenericPin", "GenericSubmission 50 2 None Manual 2"}) {
        RunScript(line);
        EXPECT_EQ(DescribeChanges(), "") << line;
    }
}

TEST_F(AbilityTriggerScriptTest, AKickOutOfAHoldCentresTheMeterUnlessItPushesIt) {
    for (const auto& [line, notch] : {std::pair("KickoutAndGainHealth 1", 20),
                                      {"KickoutAndSwapRandomGems 1 Red", 20},
                                      {"KickoutAndMovePinBarByNotch 3", 28}}) {
        StartFight();
        RunScript("MovePinBarByNotch 5");
        Me().inSubmission = true;
        RunScript(line);
        EXPECT_EQ(fight->pinMeter.GetCurrentNotchIndex(), notch) << line;
    }
}

TEST_F(AbilityTriggerScriptTest, AHoldNeedsAGemOfItsColorAndLeavesTheUsualMarkUnlessItNamesOne) {
    StartFight();
    EXPECT_FALSE(runner->CanUse(Me(), MakeMove("GenericSubmission 50 2 None/White Random")));
    EXPECT_TRUE(runner->CanUse(Me(), MakeMove("GenericSubmission 50 2 None/Purple Random")));

    for (const auto& [left, expected] :
         {std::pair("7", GemModifier::Injured), {"None", GemModifier::None}, {"Blast", GemModifier::Blast}}) {
        StartFight();
        RunScript(fmt::format("GenericSubmission 50 2 None Random/{}", left));
        EXPECT_EQ(Them().hold.submissionReplaceGemModifier, expected);
    }
}

TEST_F(AbilityTriggerScriptTest, ARowThatItsScriptCannotReadIsLeftOutAndOneWithoutAScriptKeepsItsDamage) {
    const LogCapture log;
    auto& table = PassiveTriggerScriptDataManager::Instance();
    table.LoadText(R"([{"ID": "Typo", "a0": "DealDamge"}, {"ID": "Booster", "a0": "AddMoves"},
                       {"ID": "Colour", "a0": "SwapRandomGems", "b0": "3", "b1": "3", "b2": "Pink"},
                       {"ID": "OnlyDamage", "a3": "5"}])");
    EXPECT_EQ(table.GetDataCount(), 3);
    EXPECT_FALSE(table.GetData("Colour", AllowNull));
    using testing::HasSubstr;
    EXPECT_THAT(log.errors, testing::ElementsAre(HasSubstr("DealDamge"), HasSubstr("AddMoves"), HasSubstr("Pink")));
}

}  // namespace
