/*
 * Loads the demo's real tables and checks the numbers that come out of them, not the code alone.
 * One test walks through every form and its promotion, one pins a single well-known build, and one
 * builds bots over a range of talent targets. A change to the demo's tables can therefore fail
 * here without any change to the code.
 */
#include <gtest/gtest.h>

#include "core/tables/ContentFolder.h"
#include "superstars/rules/Opponents.h"
#include "superstars/tables/lineups/BotConstructionData.h"
#include "support/TextTables.h"

namespace {

/// Guards the balance of the demo's wrestlers against a slip in one of their many numbers.
class DemoCastTest : public testing::Test {
protected:
    DemoCastTest() { Tables::LoadAll(ContentFolder::Demo()); }

    TextTables emptiedAtTheEnd;
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
};

TEST_F(DemoCastTest, EveryFormIsWholeAndEveryPromotionIsAGain) {
    // Without this, an empty table would skip the loop and pass.
    ASSERT_GT(forms.GetDataCount(), 0);
    for (const WrestlerData* form : forms.GetDatabase()) {
        SCOPED_TRACE(form->ID);
        WrestlerItem wrestler(*form);
        // A form counts as promoted when its group also has a form one rarity lower.
        const bool isPromoted = forms.GetForm(form->SSGroupID, form->Rarity - 1) != nullptr;
        EXPECT_EQ(wrestler.moves.GetUnlockedAbilityCount(), isPromoted ? 5 : 4);
        EXPECT_EQ(std::ssize(wrestler.moves.AbilitySet), form->AbilitySlot);
        EXPECT_EQ(wrestler.GetMainGemType(), form->GetCharacterClass());
        // Compares both forms at every level, since a gain at the first level does not prove one
        // at the last. A form that cannot be promoted leaves the loop at once.
        for (int level = 1; level <= form->MaxLevel && wrestler.CanPromote(); ++level) {
            wrestler.SetLevel(level);
            ASSERT_EQ(wrestler.Level(), level);
            const WrestlerPtr next = wrestler.CreateNextSS(false);
            EXPECT_GT(next->Talent(), wrestler.Talent());
            for (int stat = 0; stat < wrestlerStatCount; ++stat)
                EXPECT_GT(next->GetStat(WrestlerStat(stat)), wrestler.GetStat(WrestlerStat(stat))) << level;
        }
    }
}

TEST_F(DemoCastTest, AWellKeptFourStarWrestlerHasTheNumbersThatTheScreensWereDrawnFor) {
    const WrestlerPtr oma = Opponents::Build({.wrestlerID = "CH_oma_4",
                                              .level = 42,
                                              .gearLevel = 4,
                                              .gearSlots = 0b000111,
                                              .moves = {{"Move_oma_1", 5}, {"Move_oma_2", 5}, {"Move_oma_5", 5}}});
    // The tolerances leave room for small changes of balance: talent may lie from 4200 to 4300.
    EXPECT_NEAR(oma->Talent(), 4250, 50);
    EXPECT_NEAR(oma->HP(), 24'800, 240);
    EXPECT_NEAR(oma->GetStatForGemType(GemType::Purple), 418, 20);
}

TEST_F(DemoCastTest, BotsLandNearTheirTarget) {
    for (const char* table : {"Bots_Default", "Bots_Geared"}) {
        for (int target = 300; target <= 7600; target += 100) {
            // The bot is built from the same row that supplies its gear share, and both tables
            // need a row for each of the 74 targets.
            const BotConstructionData* row = BotConstructionDataManager::Instance().FindRowFor(table, target);
            const WrestlerPtr bot = Opponents::BuildBaseSuperStar("CH_comet", row);
            Opponents::SetBotWrestler(*bot, target, row->GearPercentMod);
            EXPECT_NEAR(bot->Talent(), target, 70) << table;
        }
    }
}

}  // namespace
