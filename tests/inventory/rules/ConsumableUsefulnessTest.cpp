/*
 * Checks whether using a consumable would achieve anything, and which reason is given when it
 * would not. Make turns an operation and a target into a consumable, and the tests put it before
 * three judges: the line-ups before a fight, the loot rule, and the board with the ability meters
 * during a fight. The two larger tests walk through a table of cases, where each row gives an
 * operation, a target and the expected reason.
 */
#include "inventory/rules/ConsumableUsefulness.h"

#include "battle/rules/tables/AbilityData.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/tables/ContentFolder.h"
#include "inventory/tables/ConsumableData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "tests/support/BoardFixture.h"
#include "tests/support/TextTables.h"

using enum UsefulReason;

namespace {

class ConsumableUsefulnessTest : public BoardFixture {
protected:
    ConsumableUsefulnessTest() { Tables::LoadAll(ContentFolder::Demo()); }

    /// A consumable that runs `operation` on a colour or a gem modifier. It is good until the next call.
    const ConsumableData& Make(std::string_view operation, std::string_view target) {
        // Script, ability and consumable are linked by plain pointers to the fixture's fields, so
        // every call rewrites the same three objects and returns the same reference.
        script.Populate({{"b2", target}});
        script.TriggerScript = operation;
        ability.triggerScriptData = &script;
        consumable.ConsumableAbility = &ability;
        return consumable;
    }

    // The single move takes the place of the demo's set, so a wrestler here has exactly one colour
    // to offer. Levels start at 1, the lowest.
    static WrestlerPtr WrestlerWith(std::string_view moveID, int level = 1) {
        const auto wrestler = std::make_shared<WrestlerItem>("CH_comet");
        wrestler->moves.AbilitySet = {std::make_shared<AbilityItem>(moveID)};
        wrestler->moves.AbilitySet[0]->storedLevel = level;
        return wrestler;
    }

    TextTables tables;
    TriggerScriptData script;
    ConsumableAbilityData ability;
    ConsumableData consumable;
};

// Filling and levelling up look at the player's moves, draining and levelling down at the
// opponent's: red is never equipped for the player although the opponent has it. Empty places in
// either line-up have to be passed over. Heal has no such condition and is always useful here.
TEST_F(ConsumableUsefulnessTest, TheLineUpsDecideBeforeAFight) {
    // The first has a yellow move at its best, the second a green one, and the opponent a red one that makes blasts.
    const WrestlerPtr players[] = {nullptr, WrestlerWith("Move_comet_1", 10), WrestlerWith("Move_chef_1")};
    const WrestlerPtr opponents[] = {WrestlerWith("Move_diva_1"), nullptr};
    const struct {
        std::string_view operation;
        std::string_view target;
        UsefulReason reason;
    } cases[] = {
        {"FillAbility", "Yellow", USEFUL},
        {"FillAbility", "Green", NOT_USEFUL_NO_ABILITIES_OF_TYPE_EQUIPPED},
        {"DepleteAbility", "Red", USEFUL},
        {"DepleteAbility", "Yellow", NOT_USEFUL_NO_ABILITIES_OF_TYPE_EQUIPPED},
        {"LevelUpAbility", "Yellow", NOT_USEFUL_ABILITY_AT_MAX_LEVEL},
        {"LevelUpAbility", "Red", NOT_USEFUL_NO_ABILITIES_OF_TYPE_EQUIPPED},
        {"LevelDownAbility", "Red", NOT_USEFUL_ABILITY_AT_MIN_LEVEL},
        {"DestroyModifiedGems", "Blast", USEFUL},
        {"DestroyModifiedGems", "Trap", NOT_USEFUL_NO_ABILITIES_GENERATE_MODIFIER_TYPE},
        {"DestroyModifiedGems", "", NOT_USEFUL_NO_ABILITIES_GENERATE_MODIFIER_TYPE},
        {"Heal", "", USEFUL},
    };
    for (const auto& [operation, target, reason] : cases) {
        EXPECT_EQ(IsUsefulUniversal(Make(operation, target), players, opponents).reason, reason)
            << operation << " " << target;
    }
}

// Loot pieces need both the flag and a number above 1; pieces of another kind pass without either.
TEST_F(ConsumableUsefulnessTest, LootPiecesOpenOnlyBoxesThatAWinMayLeaveClosed) {
    const ConsumableData& loot = Make("GenerateGems", "Loot");
    EXPECT_TRUE(IsUsefulForLoot(loot, true, 2));
    EXPECT_FALSE(IsUsefulForLoot(loot, true, 1));
    EXPECT_FALSE(IsUsefulForLoot(loot, false, 2));
    // This call rewrites the object behind loot too, so a further check of loot belongs above it.
    EXPECT_TRUE(IsUsefulForLoot(Make("GenerateGems", "Red"), false, 1));
}

// One meter with room is enough to make filling useful: red is full for the first wrestler but
// empty for the second. Blue is full wherever the player has it, and green belongs to the opponent
// alone. Draining needs a point to take, so blue at 1 of 5 will do and red at 0 will not.
TEST_F(ConsumableUsefulnessTest, TheBoardAndTheMetersDecideInAFight) {
    using enum GemType;
    // The board holds only red and blue, which is why green finds no pieces; the modifier set next
    // is the only one the test places.
    Start({"RBR", "RBR", "BRB"});
    ASSERT_TRUE(BlockAt("A1")->SetGemModifier(GemModifier::Multiplier));
    const FightSituation fight{Board(),
                               {{{Red, 5, 5}, {Blue, 5, 5}}, {{Red, 0, 5}}, {{Purple, 0, 5}}},
                               {{{Red, 0, 5}, {Blue, 1, 5}}, {{Green, 5, 5}}}};
    const struct {
        std::string_view operation;
        std::string_view target;
        UsefulReason reason;
    } cases[] = {
        {"FillAbility", "Red", USEFUL},
        {"FillAbility", "Blue", NOT_USEFUL_ABILITY_ALREADY_FULL},
        {"FillAbility", "Green", NOT_USEFUL_NO_ABILITIES_OF_TYPE_EQUIPPED},
        {"DepleteAbility", "Blue", USEFUL},
        {"DepleteAbility", "Red", NOT_USEFUL_NO_POINTS_TO_DRAIN},
        {"DestroyNumColorGems", "Blue", USEFUL},
        {"SwapRandomGemsByColor", "Green", NOT_USEFUL_NO_GEMS_OF_TYPE_ON_BOARD},
        {"DestroyModifiedGems", "Multiplier", USEFUL},
        {"DestroyModifiedGems", "Trap", NOT_USEFUL_NO_MODIFERS_OF_TYPE_ON_BOARD},
    };
    for (const auto& [operation, target, reason] : cases) {
        EXPECT_EQ(IsUsefulInBattle(Make(operation, target), fight).reason, reason) << operation << " " << target;
    }
}

}  // namespace
