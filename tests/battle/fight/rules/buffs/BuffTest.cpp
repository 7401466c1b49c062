#include <gmock/gmock.h>

#include "battle/board/tables/GemData.h"
#include "battle/fight/rules/buffs/BattleStateBuffs.h"
#include "battle/fight/rules/buffs/BuffMath.h"
#include "battle/fight/rules/buffs/BuffTables.h"
#include "battle/fight/rules/buffs/DropRates.h"
#include "battle/fight/rules/combat/StatusLine.h"
#include "core/params/MiscParams.h"
#include "tests/support/MakeBuff.h"
#include "tests/support/TextTables.h"

using testing::ElementsAre;
using testing::Field;

namespace {

using Buffs = std::vector<BuffData>;
constexpr GemModifier plain = GemModifier::None;

int RedGemDamage(float base, const Buffs& own, const Buffs& opposing = {}) {
    return CombatantBuffs(own, opposing).ApplyGemDamage(base, false, GemType::Red, plain);
}

TEST(BuffTest, PercentagesAddUpAmountsComeAfterThemAndTheResultIsRoundedUp) {
    const auto raise = [](float fraction) { return MakeBuff("Gem_Dmg_Perc", fraction, "Red"); };
    const auto add = [](float amount) { return MakeBuff("Gem_All_Dmg_Abs", amount); };
    const BuffData guard = MakeBuff("Gem_All_Def_Perc", 0.2f);
    const struct {
        std::string_view says;
        int result;
        int expected;
    } cases[] = {
        {"no buffs", RedGemDamage(7.2f, {}), 8},
        {"a whole result is not rounded further", RedGemDamage(100, {raise(0.1f)}), 110},
        {"a fraction", RedGemDamage(33, {raise(0.1f)}), 37},
        {"no compounding", RedGemDamage(100, {raise(0.5f), raise(0.25f)}), 175},
        {"both sides", RedGemDamage(100, {raise(0.1f), add(5)}, {guard}), 95},
        {"amounts are cut one by one", RedGemDamage(10, {add(2.9f), add(2.9f), add(-1.9f)}), 13},
        {"own debuffs and the other's buffs", RedGemDamage(100, {guard}, {raise(0.5f)}), 100},
        {"an absurd value", RedGemDamage(1e9f, {raise(1e9f)}), std::numeric_limits<int>::max()},
    };
    for (const auto& [says, result, expected] : cases) EXPECT_EQ(result, expected) << says;
}

TEST(BuffTest, BothSidesDropRatesAddUpToWeightBonusesThatReplaceTheLast) {
    const TextTables tables;
    GemDataManager& gems = GemDataManager::Instance();
    gems.LoadText(R"([{"GemID": "R", "BlockColor": "Red", "NormalWeight": 100}])");
    const Buffs more = {MakeBuff("Gem_Drop_Rate", 0.5f, "Red")};
    EXPECT_TRUE(UpdateDropRate({more, {}}, {more, {}}, false));
    EXPECT_EQ(gems.GetWeightBonusPercentage(GemType::Red), 100);
    EXPECT_FALSE(UpdateDropRate({more, {}}, {}, true));
    EXPECT_EQ(gems.GetWeightBonusPercentage(GemType::Red), 0);
}

TEST(BuffTest, EachKindReachesItsOwnQueriesAndNoOther) {
    using Query = int (*)(CombatantBuffs);
    constexpr GemType red = GemType::Red;
    constexpr GemModifier heal = GemModifier::Heal;
    const std::pair<std::string_view, Query> queries[] = {
        {"gem", [](auto b) { return b.ApplyGemDamage(10, false, red, plain); }},
        {"markedGem", [](auto b) { return b.ApplyGemDamage(10, false, GemType::None, heal); }},
        {"move", [](auto b) { return b.ApplyMoveDamage(10, red, AbilityType::None, false); }},
        {"finisher", [](auto b) { return b.ApplyMoveDamage(10, GemType::Blue, AbilityType::Finisher, false); }},
        {"secondly", [](auto b) { return b.ApplyMoveDamage(10, red, AbilityType::Finisher, true); }},
        {"steal", [](auto b) { return b.ApplyStealHealth(10, false); }},
        {"heal", [](auto b) { return b.ApplyHeal(10, false); }},
        {"bleed", [](auto b) { return b.ApplyBleed(10, false); }},
        {"hold", [](auto b) { return b.ApplySubmissionDamage(10); }},
        {"holdTurns", [](auto b) { return b.ApplySubmissionTurn(10); }},
        {"health", [](auto b) { return b.ApplyHealth(10); }},
        {"destroy", [](auto b) { return b.ApplyDestroyGemCount(10, false, red, plain); }},
        {"destroyArea", [](auto b) { return b.ApplyDestroyGemAreaCount(10, false, red, plain); }},
        {"destroyLine", [](auto b) { return b.ApplyDestroyGemLineCount(10, false, red, plain); }},
        {"make", [](auto b) { return b.ApplyModGemCount(10, false, red, plain); }},
        {"makeArea", [](auto b) { return b.ApplyModGemAreaCount(10, false, red, plain); }},
        {"makeLine", [](auto b) { return b.ApplyModGemLineCount(10, false, red, plain); }},
        {"stealGem", [](auto b) { return b.ApplyStealGem(10, heal, false); }},
        {"strength", [](auto b) { return b.ApplyGemModifierEffectBoost(10, false, heal); }},
        {"drop", [](auto b) { return b.ApplyDropRate(10, red); }},
        {"firstDrop", [](auto b) { return b.ApplyInitialDropRate(10, red); }},
        {"charge", [](auto b) { return b.ApplyMoveChargeCount(10, red); }},
        {"startCharge", [](auto b) { return 10 + b.GetExtraMP(red); }},
        {"cost", [](auto b) { return b.ApplyAbilityCostReduce(10, red); }},
        {"tag", [](auto b) { return 10 + b.GetTagCounterReduce(4); }},
        {"pin", [](auto b) { return 10 + b.GetPinMovementModifier(4); }},
    };
    const struct {
        std::string_view kind;
        std::string_view limit;
        std::string_view changes;
    } cases[] = {
        {"Gem_Dmg_Abs", "Red, Green", "gem=12 "},
        {"Gem_Dmg_Abs", "Blue", ""},
        {"ModGem_Dmg_Perc", "Heal", "markedGem=30 "},
        {"Gem_Def_Abs", "Red", "gem=8 "},
        {"GemAndMove_Dmg_Abs", "Red", "gem=12 move=12 "},
        {"GemAndMove_All_Def_Abs", "", "gem=8 markedGem=8 move=8 finisher=8 hold=8 "},
        {"Move_Dmg_Abs", "", "move=12 finisher=12 "},
        {"Move_Def_Abs", "Red", "move=8 "},
        {"Move_Bonus_Dmg_Fshr_Abs", "", "finisher=12 "},
        {"Move_Steal_Def_Abs", "", "steal=8 "},
        {"Move_Steal_Gem_Abs", "Heal", "stealGem=12 "},
        {"Move_Heal_Perc", "", "heal=30 "},
        {"Move_Bleed_Abs", "", "bleed=12 "},
        {"Move_Submission_Dmg_Abs", "", "hold=12 "},
        {"Move_Submission_Turn_Abs", "", "holdTurns=12 "},
        {"Health_Opponent_Red_Abs", "", "health=8 "},
        {"Move_Destroy_Rnd_Abs", "Red", "destroy=12 "},
        {"Move_Destroy_Area_Abs", "Red", "destroyArea=12 "},
        {"Move_Destroy_Line_Abs", "Red", "destroyLine=12 "},
        {"Move_Change_Abs", "Red", "make=12 "},
        {"Move_Generate_Area_Abs", "Red", "makeArea=12 "},
        {"Move_Generate_Line_Abs", "Red", "makeLine=12 "},
        {"ModGem_Effect_Heal_Abs", "", "strength=12 "},
        {"ModGem_Effect_Block_Abs", "", ""},
        {"Gem_Drop_Rate", "Red", "drop=30 "},
        {"Gem_Board_Setup", "Red", "firstDrop=30 "},
        {"Move_Charge_Abs", "Red", "charge=12 "},
        {"Move_Charge_Perc", "Red", ""},
        {"Move_StartCharge_Abs", "Red", "startCharge=12 "},
        {"Move_Cost_Red_Abs", "Red", "cost=8 "},
        {"TagCounter_Abs", "", "tag=8 "},
        {"PinBar_Def_Abs", "", "pin=8 "},
        {"gem_dmg_abs", "Red", ""},
    };
    for (const auto& [kind, limit, expected] : cases) {
        // Both sides carry it, so a buff acts from the one and a debuff from the other.
        const Buffs buffs = {MakeBuff(kind, 2, limit)};
        std::string changes;
        for (const auto& [name, query] : queries) {
            const int value = query({buffs, buffs});
            if (value != 10) changes += std::string(name) + "=" + std::to_string(value) + " ";
        }
        EXPECT_EQ(changes, expected) << kind;
    }
}

TEST(BuffTest, DamageIsAtLeastOneAndACostOrATheftAtLeastNothing) {
    const Buffs buffs = {MakeBuff("Gem_All_Def_Abs", 50), MakeBuff("Move_Cost_Red_Abs", 50, "Red"),
                         MakeBuff("Move_Steal_Def_Abs", 50), MakeBuff("GemAndMove_All_Def_Abs", 50)};
    EXPECT_EQ(CombatantBuffs(buffs, buffs).ApplyStealHealth(10, false), 0);
    EXPECT_EQ(CombatantBuffs(buffs, buffs).ApplySubmissionDamage(10), 0);
    EXPECT_EQ(CombatantBuffs(buffs, buffs).ApplyDamage(10, false, GemType::Red, plain), 1);
    EXPECT_EQ(CombatantBuffs(buffs, buffs).ApplyAbilityCostReduce(10, GemType::Red), 0);
}

TEST(BuffTest, TheSecondColumnIsALimitANumberOrAListOfKeys) {
    EXPECT_EQ(MakeBuff("", 0, "Finisher").Move, AbilityType::Finisher);
    EXPECT_EQ(MakeBuff("", 0, "12.5").Value2, 12.5f);
    EXPECT_THAT(MakeBuff("", 0, "12.5").GetValue2List(), ElementsAre(""));

    const BuffData mixed = MakeBuff("", 0, "Red, Heal ,Red");
    EXPECT_EQ(mixed.Gem, GemType::None);
    EXPECT_THAT(mixed.GetValue2List(), ElementsAre("Red", "Heal"));
    EXPECT_EQ(mixed.ReplaceDescription("<val2>"), "Red, Heal");
}

TEST(BuffTest, WithinOneListDebuffsCountForGemDamageOnly) {
    const Buffs buffs = {MakeBuff("Gem_All_Dmg_Perc", 0.5f), MakeBuff("GemAndMove_All_Def_Perc", 0.25f)};
    const BuffFilter red{.gem = GemType::Red};
    EXPECT_EQ(GetBoostEffectR15(BuffEffectType::GemDamage, buffs, 100, red), 125);
    EXPECT_EQ(GetBoostEffectR15(BuffEffectType::MoveEffectImprove, buffs, 100, red), 100);

    const BoostPreview preview = GetBoostPreviewEffectR15(BuffEffectType::GemDamage, buffs, 100, red);
    EXPECT_EQ(preview.value, 150);
    EXPECT_EQ(preview.defense, 0.25f);
}

TEST(BuffTest, OnlyTheWrestlerInTheRingDefends) {
    BuffTable guarded;
    guarded.Merge("guard", MakeBuff("Move_Def_Abs", 3));
    guarded.Merge("guard", MakeBuff("Move_Def_Abs", 4));
    BuffTables tables;
    tables.Add(PlayerType::Opponent, "SS_guarded", guarded);
    const auto damage = [&] { return tables.For(PlayerType::User).Apply(BuffEffectType::MoveEffectImprove, 10); };

    EXPECT_EQ(damage(), 10);
    tables.SetCombatant(PlayerType::Opponent, "SS_guarded");
    EXPECT_EQ(damage(), 3);
    tables.SetCombatant(PlayerType::Opponent, "SS_other");
    EXPECT_EQ(damage(), 10);
}

TEST(BuffTest, APinnedWrestlersMultipliersAreListedUnlessTheyAreOne) {
    const TextTables tables;
    MiscParams::Instance().LoadText(R"([{"Parameter": "HighHealthDamageMultiplierThreshold", "Value": 0.5},
        {"Parameter": "MedHealthDamageMultiplierThreshold", "Value": 0.25},
        {"Parameter": "LowHealthDamageMultiplierThreshold", "Value": 0.125},
        {"Parameter": "DamageMultiplierHighHealth", "Value": 1.25}, {"Parameter": "DamageMultiplierMedHealth", "Value": 1.5},
        {"Parameter": "DamageMultiplierLowHealth", "Value": 2.0}])");
    for (const auto& [health, multiplier] : {std::pair(50, 1.25f), {49, 1.5f}, {24, 2.f}, {12, 1.f}}) {
        EXPECT_EQ(GetPinnedDamageUniversalMultiplier({true, health, 100}), multiplier) << health;
    }

    const StatusLine effects[] = {{StatusEffectType::Bleed, 2, 30}};
    EXPECT_THAT(GetSpecialBattleStateBuffs({false, 50, 100, 50}, {}), ElementsAre());
    EXPECT_THAT(GetSpecialBattleStateBuffs({true, 1, 100, 50}, effects),
                ElementsAre(Field(&BuffData::Value, 0.5f), Field(&BuffData::Type, BuffType::Debuff)));
}

}  // namespace
