#include <gtest/gtest.h>

#include "battle/fight/rules/combat/BadgeEffectScript.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

namespace {

TEST(BadgeEffectScript, ABadgeAddsOnlyToTheStatOrTheGemsOfItsColour) {
    const DemoTables tables;
    const PlayerState player(PlayerType::User, std::make_shared<WrestlerItem>("CH_comet"));
    const float tenth = static_cast<float>(player.GetBaseStat(WrestlerStat::PWR)) / 10;
    ASSERT_GT(tenth, 0);

    using enum GemType;
    const std::tuple<const char*, BadgeEffectScript::Values, float> cases[] = {
        {"StatFlat", {Red, 10, WrestlerStat::PWR}, 10},
        {"StatFlat", {Blue, 10, WrestlerStat::PWR}, 0},
        {"StatPercent", {Red, 10, WrestlerStat::PWR, Red, &player}, tenth},
        {"StatPercent", {Red, 10, WrestlerStat::PWR}, 0},
        {"GemWeight", {Red, 10, WrestlerStat::HP, Red}, 10},
        {"ExtraEnergyPercent", {Red, 10, WrestlerStat::PWR, Blue}, 0},
    };
    for (const auto& [name, values, added] : cases)
        EXPECT_FLOAT_EQ(BadgeEffectScript::Find(name)(values), added) << name;
    EXPECT_FALSE(BadgeEffectScript::Find("Charisma"));
}

}  // namespace
