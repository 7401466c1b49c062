/*
 * Pins down how rows of the ability tables turn into typed data: values, variants, fallbacks and
 * links between tables. Each test hands a JSON text to one or more managers through Load and then
 * asks for rows by ID. The short column names are those of the tables, and several tests rely on
 * neighbouring columns forming the minimum and maximum of one value. Managers are single
 * instances, so an ability can find a script that was loaded into another manager earlier in the
 * same test.
 */
#include <gmock/gmock.h>

#include "battle/fight/rules/tables/TPModifierData.h"
#include "battle/fight/rules/tables/WeaponEffectData.h"
#include "battle/rules/tables/AbilityData.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TextTables.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class AbilityTablesTest : public testing::Test {
protected:
    // The manager has to be named in the call, since it cannot be deduced from the text.
    template <class Manager>
    const Manager& Load(std::string_view json) {
        Manager::Instance().LoadText(json);
        return Manager::Instance();
    }

    TextTables tables;
};

TEST_F(AbilityTablesTest, AValueIsANumberThenAMemberOfTheFirstEnumThatHasItThenText) {
    // Spaces around numbers and enum names are ignored, but text that matches nothing keeps them,
    // as " 1.5" does. Names are matched by case, so "red" stays text, and text counts as 0.
    const struct {
        std::string_view text;
        TriggerValue value;
        int number;
    } cases[] = {
        {" -20 ", -20, -20},
        {"Red", GemType::Red, 2},
        {"None", GemType::None, 0},
        {" Heal", GemModifier::Heal, 18},
        {"Opponent", AffectedPlayer::Opponent, 2},
        {"Random", GemSelectionType::Random, 1},
        {"red", "red", 0},
        {" 1.5", " 1.5", 0},
    };
    for (const auto& [text, value, number] : cases) {
        EXPECT_EQ(ParseValData(text), value) << text;
        EXPECT_EQ(ToNumber(value), number) << text;
    }
}

TEST_F(AbilityTablesTest, OnlyTheMarkOnAValuesMaximumMakesItDamage) {
    // Columns b0 and b1 are the minimum and maximum of value 1, b2 and b3 those of value 2, and so
    // on up to b10 and b11 for value 6. The mark is taken off either column, but only b1 makes its
    // value damage. In a3 it is not understood, so that text counts as 0 and Damage runs from 0 to
    // 9.
    const auto& table = Load<TriggerScriptDataManager>(R"([{"ID": "S", "a3": "Damage:5", "a4": 9,
        "b0": 20, "b1": "Damage:40", "b2": " Damage :1", "b3": "2", "b10": "Red", "b11": "Blast"}])");
    const TriggerScriptData& script = *table.GetData("S");
    EXPECT_EQ(script.TriggerVal(1), (MinMaxVal{20, 40}));
    EXPECT_TRUE(script.TriggerVal(1).isDamage);
    EXPECT_EQ(script.TriggerVal(2), (MinMaxVal{1, 2}));
    EXPECT_FALSE(script.TriggerVal(2).isDamage);
    EXPECT_EQ(script.GetVariant(0).Damage, (MinMaxVal{0, 9}));
    EXPECT_EQ(*script.GetTargetObject("max6", 0), TriggerValue(GemModifier::Blast));
    // There is no seventh value, and asking for it gives null rather than an empty value.
    EXPECT_EQ(script.GetTargetObject("max7", 0), nullptr);
}

TEST_F(AbilityTablesTest, ARepeatedIdAddsAVariantToAPassiveButNotToAMove) {
    const std::string_view rows = R"([{"ID": "S", "a0": "Heal", "b0": "1", "v0": "1"},
                                      {"ID": "S", "a0": "DealDamage", "b0": "3", "v0": "3"}])";
    const TriggerScriptData& passive = *Load<PassiveTriggerScriptDataManager>(rows).GetData("S");
    EXPECT_EQ(passive.TriggerScript, "Heal");
    EXPECT_EQ(passive.GetVariant(3).TriggerVals[0].min, 3);
    // Below the first, in the gap between 1 and 3, and above the last: each of them falls back on
    // the first row.
    for (const int missing : {-1, 0, 2, 4}) EXPECT_EQ(passive.GetVariant(missing).TriggerVals[0].min, 1);

    // The same rows as a move: the second one is ignored, so variant 3 also falls back on the
    // first.
    EXPECT_EQ(Load<TriggerScriptDataManager>(rows).GetData("S")->GetVariant(3).TriggerVals[0].min, 1);
}

TEST_F(AbilityTablesTest, AWeaponEffectGrowsWithinItsVariant) {
    const auto& table = Load<WeaponEffectDataManager>(R"([{"ID": "E", "c": "Red", "d0": 2, "d1": 4},
        {"ID": "E", "v0": 2, "d0": 1, "d1": 1}, {"ID": "E", "v0": 2, "c": "Blue", "d0": 10, "d1": 20}])");
    const WeaponEffectData& effect = *table.GetData("E");
    // Of two rows for variant 2 the later one counts: halfway from 10 to 20 is 15. Variant 3 has
    // no row and lies past the last, so it uses the first row, halfway from 2 to 4. Variant 1 is a
    // gap before the last: it has no amount, but it does take over the colour.
    EXPECT_EQ(effect.GetCurrentParamValue(0.5f, 2), 15);
    EXPECT_EQ(effect.GetCurrentParamValue(0.5f, 3), 3);
    EXPECT_EQ(effect.GetCurrentParamValue(0.5f, 1), 0);
    EXPECT_EQ(effect.GetVariantData(1).param1, "Red");
}

TEST_F(AbilityTablesTest, AModifierWithoutAValueIsOne) {
    const auto& table =
        Load<TPModifierDataManager>(R"([{"Parameter": "Plain"}, {"Parameter": "Triple", "Value": "3"}])");
    EXPECT_EQ(table.GetData("Plain")->Modifier, 1);
    EXPECT_EQ(table.GetData("Triple")->Modifier, 3);
}

TEST_F(AbilityTablesTest, ABadRowIsReportedAndCostsOnlyItself) {
    // Must exist before the tables are loaded, because the errors are logged while the rows are
    // being read.
    const LogCapture log;
    const auto& scripts = Load<PassiveTriggerScriptDataManager>(
        R"([{"ID": "Huge", "v0": "2000000000"}, {"ID": "Negative", "v0": "-1"}, {"ID": "Good"}])");
    const auto& moves =
        Load<AbilityDataManager>(R"([{"ID": "Lower", "b1": "purple"}, {"ID": "Good", "b1": "PURPLE"}])");
    // Errors come in the order of the rows. A variant number may be neither negative nor huge, and
    // the colour of a cost is accepted as "PURPLE" but not as "purple".
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Huge"), HasSubstr("Negative"), HasSubstr("Lower")));
    EXPECT_EQ(scripts.GetDataCount(), 1);
    EXPECT_EQ(moves.GetData("Good")->CostType, GemType::Purple);
}

TEST_F(AbilityTablesTest, TheBuffTableOfAScriptNamesItsColorAndModifier) {
    // The row for a script says which of its values hold the colour and the modifier: min2 is
    // column b2 and max2 is b3. Scripts without a row of their own use "default", which names no
    // such places.
    Load<TriggerScriptBuffTableDataManager>(R"([{"ID": "default", "b0": "MoveEffectImprove"},
                                                {"ID": "ModifyRandomGemsByColor", "a0": "min2", "a1": "max2", "b1": "2"}])");
    const auto& table =
        Load<TriggerScriptDataManager>(R"([{"ID": "A", "a0": "ModifyRandomGemsByColor", "b2": "Blue", "b3": "Trap"},
                                                           {"ID": "B", "a0": "DealDamage", "b2": "Blue", "b3": "Trap"}])");
    const auto own = table.GetData("A")->GetBoostTypeArray();
    EXPECT_EQ(own.effects[1], BuffEffectType::Generate);
    EXPECT_EQ(own.gem, GemType::Blue);
    EXPECT_EQ(own.modifier, GemModifier::Trap);

    EXPECT_EQ(table.GetData("B")->GetBoostTypeArray().effects[0], BuffEffectType::MoveEffectImprove);
    // B has the same Trap in b3 as A, but nothing tells that the column holds a modifier.
    EXPECT_EQ(table.GetData("B")->GetGemModifierUsedInScript(), GemModifier::None);
}

TEST_F(AbilityTablesTest, EachKindOfAbilityLooksInItsOwnScriptTable) {
    Load<TriggerScriptDataManager>(R"([{"ID": "S", "a0": "DealDamage"}])");
    Load<PassiveTriggerScriptDataManager>(R"([{"ID": "S", "a0": "Heal"}])");
    // The same row goes into three managers. The first two find different scripts under the ID S,
    // while the consumable one finds none in its own table and is left with null.
    const std::string_view row = R"([{"ID": "A", "b4": "S"}])";
    EXPECT_EQ(Load<AbilityDataManager>(row).GetData("A")->TriggerScript(), "DealDamage");
    EXPECT_EQ(Load<PassiveAbilityDataManager>(row).GetData("A")->TriggerScript(), "Heal");
    EXPECT_EQ(Load<ConsumableAbilityDataManager>(row).GetData("A")->triggerScriptData, nullptr);
}

TEST_F(AbilityTablesTest, APassiveNeverPinsAndGivesAnExtraTurnOnlyAtTheStartOfOne) {
    // Both rows ask for an extra turn, but only the trigger at the start of a turn may grant it.
    // The pin that c0 asks for is ignored.
    const auto& table =
        Load<PassiveAbilityDataManager>(R"([{"ID": "Start", "bp": "TurnStart", "b9": true, "c0": "TRUE"},
                                                            {"ID": "End", "bp": "TurnEnd", "b9": true}])");
    EXPECT_TRUE(table.GetData("Start")->ExtraTurn);
    EXPECT_FALSE(table.GetData("Start")->AutomaticPin);
    EXPECT_FALSE(table.GetData("End")->ExtraTurn);
}

}  // namespace
