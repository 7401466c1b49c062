/*
 * Checks how a move turns its table row and trigger script into numbers and into the text a player
 * reads. The same move, Slam, runs through nearly all tests at level 3 of 5, so a range gives its
 * middle value, cut to a whole number. Description texts contain tokens that are replaced by these
 * values, and buffs can change a value before it is written. The later tests compare two levels or
 * two sets of buffs and check the color marks around the values that differ.
 */
#include "superstars/rules/moves/AbilityItem.h"

#include <gmock/gmock.h>

#include "battle/fight/rules/buffs/CombatantBuffs.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "tests/support/MakeBuff.h"
#include "tests/support/TextTables.h"

namespace {

using Buffs = std::vector<BuffData>;

class AbilityItemTest : public testing::Test {
protected:
    // slam is built empty before this body runs, so it is assigned only after the tables are
    // loaded and its row can be found.
    AbilityItemTest() {
        Tables::Load(AbilityDataManager::Instance(), tables);
        Tables::Load(PassiveAbilityDataManager::Instance(), tables);
        slam = AbilityItem("Slam");
        slam.storedLevel = 3;
    }

    TextTables tables{{
        {"db_Gems.json", R"([{"GemID": "Red", "DisplayName": "Fist", "BlockColor": "Red"}])"},
        {"db_AbilityTriggerBuffTable.json",
         R"([{"ID": "default", "a0": "min3", "b0": "MoveEffectImprove", "b1": "MoveHealImprove"}])"},
        {"db_AbilityTriggerScript.json", R"([
            {"ID": "Slam", "a0": "GenericSubmission", "a1": "<damage> <val1> <val2>", "a3": "100", "a4": "500",
             "b0": "10", "b1": "25", "b2": "7", "b3": "Damage:7", "b4": "Red", "b5": "Echo", "b6": "Loop", "b7": "Nothing"},
            {"ID": "Echo", "a1": "echo of <val1>", "b0": "0", "b1": "40", "b2": "1200", "b3": "1200"},
            {"ID": "Loop", "a1": "o<GetTriggerScriptParam(TriggerMinVal1,Description)>", "b0": "Loop"}])"},
        {"db_Ability.json", R"([{"ID": "Slam", "b0": "5", "b2": "10", "b3": "25", "b4": "Slam", "c0": "true",
                                 "c4": "10", "c5": "15"}, {"ID": "Flat", "b0": "1", "b2": "1", "b3": "9"}])"},
        {"db_PassiveTriggerScript.json", R"([{"ID": "P", "a1": "<val1>", "b0": "1", "b1": "1"},
                                             {"ID": "P", "b0": "2", "b1": "2", "v0": "1"}])"},
        {"db_PassiveAbility.json", R"([{"ID": "P", "bp": "TurnEnd", "b4": "P", "b5": "3", "b6": "3"}])"},
    }};
    /// At level 3 of 5, halfway through its ranges.
    AbilityItem slam;
};

// The fraction is dropped, not rounded: the cost halfway from 10 to 25 is 17.5 and gives 17, and
// the talent score 12.5 gives 12.
TEST_F(AbilityItemTest, ValuesFollowTheLevelAndAreCutToWholeNumbers) {
    EXPECT_EQ(slam.Cost1(), 17);
    EXPECT_EQ(slam.Damage(), 300);
    EXPECT_EQ(slam.TalentScoreAbility(), 12);
    EXPECT_EQ(slam.Type(), AbilityType(3));
    slam.storedLevel = 5;
    // The next level is worked out even past the last one, by adding one more step of 100 to 500.
    EXPECT_EQ(slam.NextLevelDamage(), 600);
    // With a single level there is no range to walk through, and the row's upper value, 9, is
    // used.
    EXPECT_EQ(AbilityItem("Flat").Cost1(), 9);
}

// The callback gets the move's color and its answer is added at each read: 3 - 5 is raised to 1,
// and 3 + 5 is cut to 5. The record holds the stored level 3, so a battle's bonus cannot leak into
// a save.
TEST_F(AbilityItemTest, ABattlesBonusStaysWithinTheRowAndIsNotSaved) {
    int bonus = -5;
    slam.getAbilityLevelBonusCallback = [&](GemType color) { return color == GemType::Red ? bonus : 0; };
    EXPECT_EQ(slam.AbilityLevel(), 1);
    bonus = 5;
    EXPECT_EQ(slam.AbilityLevel(), 5);

    JsonObject record;
    slam.SaveToDict(record);
    const AbilityItem read = AbilityItem::Deserialize(record);
    EXPECT_EQ(read.Form, slam.Form);
    EXPECT_EQ(read.AbilityLevel(), 3);
}

TEST_F(AbilityItemTest, AMoveWithoutARowOrAScriptHasNoValuesAndNoText) {
    // Unknown has no row at all, while Flat has a row but no script. Each getter must cope with
    // both, so that no token or error text reaches the screen.
    for (const AbilityItem& move : {AbilityItem("Unknown"), AbilityItem("Flat")}) {
        EXPECT_EQ(move.Damage() + move.NextLevelDamage() + move.CoolDown(), 0);
        EXPECT_EQ(move.GetParsedDescription() + move.GetParsedInstructions() + move.GetParsedDescription(1, 2, "gold") +
                      move.GetParsedPreviewDescriptionR15({}, true) + move.GetParsedPreviewDescription({}).text,
                  "");
    }
}

// Each rarity mark with a single digit is rewritten, wherever it stands. A number with two digits
// is no such mark and stays, as does the word Star without a number.
TEST_F(AbilityItemTest, ARarityInAnIdIsRewritten) {
    EXPECT_EQ(AbilityItem::GetAbilityIdWithRarity("Star_3Star_Slam_1Star", 5), "Star_5Star_Slam_5Star");
    EXPECT_EQ(AbilityItem::GetAbilityIdWithRarity("Slam_12Star", 5), "Slam_12Star");
}

TEST_F(AbilityItemTest, TokensAreFilledIn) {
    // Values are those of level 3. In the long sum, 17 + 5 + 300 + 25 is 347, as a color and an
    // unknown word count as 0. A script that names another, such as Echo, uses this move's level,
    // so 0 to 40 gives 20. Loop names itself, and the nesting is cut off after four rounds. The
    // sum 1,201 shows that a nested 1200 is not split at a thousands comma. Texts whose brackets
    // do not pair come back unchanged.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"<damage> <val1> <-val2> <cooldown> <val7>", "300 17 -7 0 <val7>"},
        {"<TriggerMinVal3> <TriggerMaxVal1> <-TriggerMinVal1>", "Fist 25 -10"},
        {"<Sum(val1, 5, Damage, TriggerMaxVal1, TriggerMinVal3, x)>", "347"},
        {"<Sum(<val1>,1)> <Sum(val1)>", "18 [Sum error - too few parameters (requires at least 2)]"},
        {"<GetTriggerScriptParam(TriggerMaxVal3, Description)>", "echo of 20"},
        {"<Sum(<GetTriggerScriptParam(TriggerMaxVal3,val2)>,1)>", "1,201"},
        {"<GetTriggerScriptParam(TriggerMaxVal3,val1)> <GetTriggerScriptParam(TriggerMaxVal3,TriggerMaxVal1)>",
         "20 40"},
        {"(<GetTriggerScriptParam(TriggerMaxVal4,val1)>)", "()"},
        {"<GetTriggerScriptParam(TriggerMinVal4,Description)>", "oooo"},
        {"<GetTriggerScriptParam(a)>", "[GetTriggerScriptParam error - too few parameters (requires 2)]"},
        {"<GetTriggerScriptParam(a,b,c)>", "[GetTriggerScriptParam error - too many parameters (requires 2)]"},
        {"<GetTriggerScriptParam(TriggerMinVal7,val1)>",
         "[GetTriggerScriptParam error - invalid parameter 1: TriggerMinVal7]"},
        {"<GetTriggerScriptParam(TriggerMinVal1,val)>", "[GetTriggerScriptParam error - invalid parameter 2: val]"},
        {")> <Sum(1,2)>", ")> <Sum(1,2)>"},
        {"<Sum(1,2 <battlephase>", "<Sum(1,2 <battlephase>"},
    };
    for (const auto& [input, expected] : cases) EXPECT_EQ(slam.ReplaceTokens(input), expected);
}

// The script has two rows with the same ID, and the variant number picks the second, whose value
// is 2 instead of 1.
TEST_F(AbilityItemTest, APassiveSaysWhenItRunsWithTheValuesOfItsVariant) {
    AbilityItem passive("P", true);
    passive.VariantNo = 1;
    EXPECT_TRUE(passive.isPassiveDuringTurn());
    EXPECT_EQ(passive.GetParsedDescription(), "!!PASSIVE_BP_DESC_TURNEND 2 !!PASSIVE_COOLDOWN");
}

// From level 3 to 4 damage rises to 400 and the first value to 21, cut from 21.25. The 7 is the
// same at both levels and gets no color. Going down, the lower level's values are shown without
// marks.
TEST_F(AbilityItemTest, ALevelUpMarksTheValuesThatGrow) {
    EXPECT_EQ(slam.GetParsedDescription(3, 4, "gold"), "<color=gold>400</color> <color=gold>21</color> 7");
    EXPECT_EQ(slam.GetParsedDescription(4, 3, "gold"), "300 17 7");
}

// Half as much damage again makes 450, and the healing buff lifts 17 to 20. The next level's 21
// gets the same 3, so the two numbers shown side by side, 20 and 24, differ by the level alone.
TEST_F(AbilityItemTest, BuffsShowInTheValuesAndInThoseOfTheNextLevel) {
    const Buffs buffs = {MakeBuff("Move_Bonus_Dmg_Fshr_Perc", 0.5f), MakeBuff("Move_Heal_Abs", 3)};
    EXPECT_EQ(slam.GetParsedPreviewDescriptionR15(buffs, false), "450 20 7");
    EXPECT_EQ(slam.ReplaceTokensR15("<val1> <val2>", buffs, true),
              R"(20 <nobr>(<sprite="icons/level-up"><color=green> 24</color>)</nobr> 7)");
}

// The healing buff would make the first value 20, but for a passive or a consumable it stays at
// 17, while the damage still gains its 30.
TEST_F(AbilityItemTest, BuffsRaiseOnlyTheDamageOfPassivesAndConsumables) {
    const Buffs buffs = {MakeBuff("Move_Dmg_Abs", 30), MakeBuff("Move_Heal_Abs", 3)};
    for (const bool isPassive : {true, false}) {
        slam.isPassive = isPassive;
        slam.isConsumable = !isPassive;
        EXPECT_EQ(slam.GetParsedPreviewDescriptionR15(buffs, false), "330 17 7");
    }
}

TEST_F(AbilityItemTest, InABattleTheOpponentsDebuffsCountAndOwnBuffsCountOnce) {
    const Buffs own = {MakeBuff("Move_Dmg_Perc", 0.5f), MakeBuff("GemAndMove_All_Dmg_Abs", 2),
                       MakeBuff("Move_Heal_Abs", 3)};
    const Buffs opposing = {MakeBuff("Move_Def_Abs", 50)};
    const CombatantBuffs inBattle(own, opposing);
    // Damage is 300 * 1.5 + 2 - 50 = 402. The script's third number is marked as damage, so the
    // buff for all damage lifts it from 7 to 9, while the percentage and the opponent's defence
    // leave it alone.
    EXPECT_EQ(slam.GetParsedDescription(&inBattle), "402 20 9");
    // The own buffs come in twice here, in the list and within the battle, and must still give the
    // same 402.
    EXPECT_EQ(slam.ReplaceTokensR15("<damage>", own, false, &inBattle), "402");
}

TEST_F(AbilityItemTest, AComparisonColorsEachValueAndReportsAllChanges) {
    using enum AbilityPreviewState;
    const Buffs harder = {MakeBuff("Move_Dmg_Abs", 30)};
    const Buffs healthier = {MakeBuff("Move_Heal_Abs", 3)};
    const Buffs redGems = {MakeBuff("Gem_Dmg_Abs", 1, "Red")};

    // The first set is the present one and the second the new one. Damage goes from 300 to 330 and
    // the first value from 20 to 17, so one rises, one falls, and the state covers both. The
    // unchanged 7 gets the default color.
    const AbilityItem::Preview both = slam.GetParsedPreviewDescription({healthier, harder, "up", "down"});
    EXPECT_EQ(both.text, "<color=up>330</color> <color=down>17</color> <color=#FFFFFFFF>7</color>");
    EXPECT_EQ(both.state, BOTH);
    EXPECT_EQ(slam.GetParsedPreviewDescription({.buffsNow = harder}).state, DOWN);
    // A buff for red gems moves no value of this text, so the plain comparison sees no change.
    // With checkLose the gain is reported all the same.
    EXPECT_EQ(slam.GetParsedPreviewDescription({.buffsNew = redGems}).state, NO_CHANGE);
    EXPECT_EQ(slam.GetParsedPreviewDescription({.buffsNew = redGems, .checkLose = true}).state, UP);
}

}  // namespace
