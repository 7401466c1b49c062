/*
 * Walks the demo tables and checks that their rows can be shown to a player: texts are finished,
 * pictures exist and linked rows lead back to each other. The tests with a language parameter load
 * that language before the tables and put the texts through one shared matcher. A second fixture
 * acts as the owner of a wrestler and checks what upgrades cost, that each of them changes the
 * move, and when one is available.
 */
#include <gmock/gmock.h>

#include "battle/fight/rules/tables/TrainerBuffDescData.h"
#include "battle/level/rules/tables/PowerData.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/tables/ContentFolder.h"
#include "core/text/CurrentTexts.h"
#include "core/text/QelLocalization.h"
#include "engine/files/Assets.h"
#include "inventory/rules/ConsumableUsefulness.h"
#include "inventory/tables/BoostData.h"
#include "inventory/tables/ConsumableData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"
#include "tests/support/MakeBuff.h"
#include "tests/support/TextTables.h"

namespace {

/// Matches a text in which no key, token or error is left.
auto IsFinishedText() {
    // A single exclamation mark passes, as sentences may end with one; two in a row or an opening
    // bracket mean that something was not replaced.
    return testing::AllOf(testing::Not(""), testing::Not(testing::ContainsRegex("!!|<|\\[")));
}

bool HasPicture(const std::string& path) {
    // Whatever follows a '#' is cut off before the lookup, so "a/b#c" needs art/a/b.svg. Without a
    // '#' find gives npos, and substr then keeps the whole path.
    return Assets::Find("art/" + path.substr(0, path.find('#')) + ".svg").has_value();
}

class MoveContentTest : public testing::TestWithParam<LanguageCode> {
protected:
    MoveContentTest() {
        CurrentTexts::Load(GetParam());
        Tables::LoadAll(ContentFolder::Demo());
    }
    // The loaded language outlives the fixture, so English is put back for the tests that run
    // afterwards.
    ~MoveContentTest() override { CurrentTexts::Load(LanguageCode::EN); }

    static void Check(const AbilityItem& move) {
        SCOPED_TRACE(move.Form->ID);
        // A failure here leaves just this call before the script is used below; the caller's loop
        // goes on with the next row.
        ASSERT_TRUE(move.Form->triggerScriptData);
        EXPECT_THAT(move.Form->Name, IsFinishedText());
        EXPECT_THAT(move.GetParsedDescription(), IsFinishedText());
        if (move.Form->TriggerScript().starts_with("Choose")) {
            EXPECT_THAT(move.GetParsedInstructions(), IsFinishedText());
        }
        // A token that names an empty column reads as 0.
        EXPECT_THAT(move.GetParsedDescription(), testing::Not(testing::ContainsRegex("(^|[^0-9])0")));
        EXPECT_TRUE(HasPicture(move.Form->MoveCardIconTexture));
    }

    TextTables tables;
};
INSTANTIATE_TEST_SUITE_P(Languages, MoveContentTest,
                         testing::Values(LanguageCode::EN, LanguageCode::DE, LanguageCode::JA));

TEST_P(MoveContentTest, EveryMovePassiveConsumableAndPowerCanBeShown) {
    // An empty table would let the loop over the moves pass without checking anything, hence the
    // minimum.
    ASSERT_GE(AbilityDataManager::Instance().GetDataCount(), 60);
    for (const AbilityData* row : AbilityDataManager::Instance().GetDatabase()) Check(AbilityItem(row));
    for (const AbilityData* row : PassiveAbilityDataManager::Instance().GetDatabase()) Check(AbilityItem(row, true));
    for (const ConsumableData* row : ConsumableDataManager::Instance().GetDatabase()) {
        Check(AbilityItem(row->ConsumableAbility, false, true));
        EXPECT_EQ(row->GetTriggerScript()->ConsumableID(), row->ID);
        // The lookup returns one row, so if two consumables shared a currency, at least one of
        // them would fail here.
        EXPECT_EQ(ConsumableDataManager::Instance().GetFromCurrencyId(row->CurrencyID), row);
    }
    for (const PowerData* row : PowerDataManager::Instance().GetDatabase()) {
        EXPECT_THAT(QelLocalization::Get(row->Name) + QelLocalization::Get(row->Description), IsFinishedText());
        EXPECT_TRUE(HasPicture(row->Icon)) << row->ID;
        // The condition and the power to use when it fails go together: a row has both or neither.
        EXPECT_EQ(row->ShouldActivateFunc.empty(), !row->FailPowerData) << row->ID;
    }
}

TEST_P(MoveContentTest, EveryBuffBoostAndWarningCanBeShown) {
    for (const TrainerBuffDescData* row : TrainerBuffDescDataManager::Instance().GetDatabase()) {
        for (const char* colors : {"Red", "Red, Blue"}) {
            const BuffData buff = MakeBuff(row->ID, 1, colors);
            // RPS_Dmg_Perc is the one row that may come out without an effect. Any other ID has to
            // be known to the code that makes buffs, so a new row it can't read fails here.
            EXPECT_EQ(buff.Effect == BuffEffectType::None, row->ID == "RPS_Dmg_Perc") << row->ID;
            EXPECT_THAT(buff.ReplaceDescription(row->desc + row->descAI), IsFinishedText());
        }
    }
    for (const BoostData* row : BoostDataManager::Instance().GetDatabase()) {
        EXPECT_THAT(QelLocalization::Get(row->Name), IsFinishedText());
        EXPECT_THAT(BoostDataManager::GetBoostsDescription({row}), IsFinishedText()) << row->ID;
        EXPECT_TRUE(HasPicture(row->LogoTexture)) << row->ID;
    }
    for (const UsefulReason reason : GetEnumNames(UsefulReason()).values) {
        // USEFUL needs no text, while each other listed value has to come with one.
        if (reason == UsefulReason::USEFUL) continue;
        EXPECT_THAT(Usefulness{reason}.GetUsefulReasonLocString(), IsFinishedText());
    }
}

class MoveUpgradeTest : public testing::Test, public IWrestlerOwner {
protected:
    MoveUpgradeTest() { Tables::LoadAll(ContentFolder::Demo()); }

    // Every currency but SoftCurrency is answered from tokens, so a cost in several of them is
    // measured against the same number.
    int GetCurrencyAmount(std::string_view id) const override { return id == "SoftCurrency" ? coins : tokens; }

    TextTables tables;
    AbilityUpgradeCostDataManager& costs = AbilityUpgradeCostDataManager::Instance();
    int coins = 0;
    int tokens = 0;
};

TEST_F(MoveUpgradeTest, EveryMoveHasACostForEachLevelUpToTheCap) {
    for (const AbilityData* row : AbilityDataManager::Instance().GetDatabase()) {
        EXPECT_EQ(row->MaxLevel, AbilityItem::levelCap) << row->ID;
        for (int level = 1; level <= AbilityItem::levelCap; ++level) {
            // The level passed is the one being left. Levels 1 up to one below the cap must have a
            // cost, and the cap itself must have none.
            EXPECT_EQ(costs.GetEntry(row->Pattern, level) != nullptr, level < AbilityItem::levelCap) << row->ID;
        }
    }
}

TEST_F(MoveUpgradeTest, NoUpgradeLeavesAMoveAsItWas) {
    for (const AbilityData* row : AbilityDataManager::Instance().GetDatabase()) {
        AbilityItem move(row);
        // The lambda holds the move by reference and so reads the new level after the increment. A
        // change in either the text or the cost is enough.
        const auto readCard = [&] { return std::pair(move.GetParsedDescription(), move.Cost1()); };
        while (!move.IsAtMaxLevel()) {
            const auto before = readCard();
            ++move.storedLevel;
            EXPECT_NE(readCard(), before) << row->ID << " at level " << move.storedLevel;
        }
    }
}

TEST_F(MoveUpgradeTest, AnUpgradeTakesTheCostAllTokensAndTheCondition) {
    // The number in an ID is the level to be reached. Of the two rows for level 2 the later one
    // counts: with no coins the upgrade is available, which a price of 999 would prevent. The
    // blank entry in a0 is passed over and the one behind it still read.
    costs.LoadText(
        R"([{"ID": "2_Pattern_Yellow", "c": "SoftCurrency:999"}, {"ID": "2_Pattern_Yellow", "c": "SoftCurrency:0"},
        {"ID": "3_Pattern_Yellow", "c": "SoftCurrency:50", "a0": "HardCurrency:1, ,HealthPack:2", "u": "level:2"}])");
    WrestlerItem comet("CH_comet");
    comet.SetOwner(this);
    AbilityItem move("Move_comet_1");
    EXPECT_TRUE(move.isUpgradeAvailable(comet));

    move.storedLevel = 2;
    // The first case meets each demand exactly. The others miss one each: level 1 of 2, 49 coins
    // of 50, and 1 token, which pays for HardCurrency:1 but not for HealthPack:2.
    for (const auto& [level, heldCoins, heldTokens, isAvailable] :
         {std::tuple(2, 50, 2, true), {1, 50, 2, false}, {2, 49, 2, false}, {2, 50, 1, false}}) {
        comet.SetLevel(level);
        coins = heldCoins;
        tokens = heldTokens;
        EXPECT_EQ(move.isUpgradeAvailable(comet), isAvailable) << level << " " << coins << " " << tokens;
    }
}

}  // namespace
