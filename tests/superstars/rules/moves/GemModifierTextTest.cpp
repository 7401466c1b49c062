/*
 * Checks how the description of a gem's modifier is filled with the numbers of the move behind it,
 * by placing one countdown on a small board and expanding texts for it with the move at its level
 * cap, with no move and with the move marked as passive.
 */
#include "superstars/rules/moves/GemModifierText.h"

#include "battle/board/tables/GemModifierData.h"
#include "core/tables/ContentFolder.h"
#include "core/text/CurrentTexts.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "tests/support/BoardFixture.h"
#include "tests/support/TextTables.h"

namespace {

class GemModifierTextTest : public BoardFixture {
protected:
    GemModifierTextTest() {
        CurrentTexts::Load(LanguageCode::EN);
        Tables::LoadAll(ContentFolder::Demo());
    }

    TextTables tables;
};

TEST_F(GemModifierTextTest, ACountdownTellsWhatItWillDoAtTheLevelOfItsMove) {
    Start({"RBR", "RBR", "BRB"});
    PZGameBlock& gem = *BlockAt("A1");
    ASSERT_TRUE(gem.SetGemModifier(GemModifier::Countdown, 3, "Effect_Bang", 0));
    AbilityItem move("Move_diva_2");
    move.storedLevel = AbilityItem::levelCap;
    const std::string& description = gem.GetModifier()->data->Description_AffectsSelf;
    EXPECT_EQ(DescribeGemModifier(gem, description, &move), "Turns until it goes off: 3. Deals 1,400 damage.");

    const std::string values =
        "<GetTriggerScriptParam(GemModifierParam2,val1)> <GetTriggerScriptParam(GemModifierParam2,TriggerMinVal1)> "
        "<GetTriggerScriptParam(GemModifierParam2,TriggerMaxVal1)>";
    EXPECT_EQ(DescribeGemModifier(gem, values, &move), "1400 170 1400");
    // Without a move val1 falls to the minimum, 170, whereas the move at its level cap brings it
    // to the maximum, 1400.
    EXPECT_EQ(DescribeGemModifier(gem, values, nullptr), "170 170 1400");
    // A passive looks in its own table, which has no such script.
    move.isPassive = true;
    // All three tokens expand to nothing, so what remains is the two spaces between them.
    EXPECT_EQ(DescribeGemModifier(gem, values, &move), "  ");
}

}  // namespace
