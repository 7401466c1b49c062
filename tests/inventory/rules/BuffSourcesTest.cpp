/*
 * Checks how buffs from class advantage, links, trophies, slot buckets, skins, trainers and
 * weapons are gathered for the two sides of a match. A BuffSetup describes both sides;
 * BuildPreviewBoosts turns it into tables before the match, while FightBuffs starts from the same
 * setup and is updated as the pair in the ring changes. Most tests compare the string of ids from
 * Preview, where order matters, and the others read the resulting damage, health or buff value.
 * The fixture's small tables keep the expected numbers easy to work out by hand.
 */
#include "inventory/rules/BuffSources.h"

#include <gmock/gmock.h>

#include "core/tables/ContentFolder.h"
#include "inventory/tables/BoostData.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/upgrades/TrainerData.h"
#include "tests/support/TextTables.h"

using enum PlayerType;

namespace {

/// The demo's cast, with only those sources of buffs that are written here.
class BuffSourcesTest : public testing::Test {
protected:
    // The demo content has to be loaded first, because the LoadText calls then put small tables in
    // place of some of its own. The wrestlers come last, when the data they are built from is
    // there.
    BuffSourcesTest() {
        Tables::LoadAll(ContentFolder::Demo());
        BoostDataManager::Instance().LoadText(R"([
            {"ID": "A", "Type": "FightCard", "BuffType": "Health_Abs", "BoostResultValue1": "1"},
            {"ID": "B", "Type": "Persistent", "BuffType": "Health_Abs", "BoostResultValue1": "20"},
            {"ID": "C", "Type": "Persistent", "BuffType": "Gem_All_Def_Perc", "BoostResultValue1": "50"}])");
        // With no skin rows at all, skins add nothing to any list until a test loads some.
        SkinBoostsDataManager::Instance().LoadText("[]");
        RPSDataManager::Instance().LoadText(
            R"([{"ID": "Color_Yellow", "StrongAgainst": "Color_Red", "DamageBonusPercent": 50}])");
        TrainerDataManager::Instance().LoadText(
            R"([{"ID": "Player", "a": "SS_oma", "d": "User", "e": "Health_Abs", "g": 300},
            {"ID": "Computer", "a": "SS_oma", "d": "AI", "e": "Move_Dmg_Abs", "g": 5}])");
        WeaponDataManager::Instance().LoadText(R"([{"ID": "Chair", "a5": "Red", "a7": 5, "c0": "WFX_RedGems",
            "c1": "WFX_Health", "d1": "wlevel:3", "c2": "Passive_Weapon_Snack"}, {"ID": "Pan", "a5": "Red", "a7": 5, "c0": "WFX_RedGems"}])");
        comet = std::make_shared<WrestlerItem>("CH_comet");
        chef = std::make_shared<WrestlerItem>("CH_chef");
        diva = std::make_shared<WrestlerItem>("CH_diva");
    }

    // A weapon is built from experience points, not from a level, so the level is first turned
    // into the points needed to reach it.
    static WeaponPtr MakeWeapon(std::string_view id, int level, int variant) {
        return std::make_shared<WeaponItem>(id, WeaponLevelDataManager::Instance().GetXPToReachLevel(level), variant);
    }

    /// The ids of a wrestler's buffs before the match.
    static std::string Preview(const BuffSetup& setup, PlayerType side, const WrestlerPtr& wrestler) {
        std::string ids;
        for (const BuffData& buff : BuildPreviewBoosts(setup).GetBuffs(side, wrestler->Form->SSGroupID)) {
            // Link buffs are told by their source and shown as a fixed word, so the expected
            // strings don't depend on their id.
            ids += (buff.Source == BuffSource::Link ? "link" : buff.BuffID) + " ";
        }
        return ids;
    }

    TextTables tables;
    WrestlerPtr comet, chef, diva;
};

// Comet has the advantage over diva but not over chef, and the opponents' C takes 50% off. The
// preview counts the advantage because diva is in the line-up, and leaves C out: 150. The fight
// begins with the first of each line-up, comet against chef: 100 - 50 = 50. Against diva both
// percentages are added before they apply: 100 + 50 - 50 = 100. Going back to chef must take the
// advantage away again.
TEST_F(BuffSourcesTest, TheColorAdvantageAndDebuffsFollowWhoIsInTheRing) {
    const BuffSetup setup{.user = {{comet}},
                          .opponent = {.lineUp = {chef, diva}, .trophyBoosts = ParseTrophyBoosts("C")}};
    const auto damage = [&](const BuffTables& buffs) {
        return buffs.For(User, "SS_comet").ApplyGemDamage(100, false, GemType::Blue, GemModifier::None);
    };
    EXPECT_EQ(damage(BuildPreviewBoosts(setup)), 150);

    FightBuffs fight(setup);
    EXPECT_EQ(damage(fight.GetTables()), 50);
    fight.UpdateFightBoosts(*comet, *diva);
    EXPECT_EQ(damage(fight.GetTables()), 100);
    EXPECT_EQ(fight.GetCurrentBuffsInBattle(User, *comet).at(0).Desc, "Class advantage: +50% damage from all pieces");
    fight.UpdateFightBoosts(*comet, *chef);
    EXPECT_EQ(damage(fight.GetTables()), 50);
}

// Empty and unknown trophy ids are passed over, and the repeated C is listed once. The ids of a
// slot bucket pair up with its wrestlers by position: chef gets A from both buckets, B falls on
// the empty slot, and diva has no id opposite her. Comet, in fourth place, gets neither link nor
// trophy, and nothing crosses to the opponent's chef.
TEST_F(BuffSourcesTest, LinksTrophiesAndSlotBucketsReachOnlyTheirOwnWrestlers) {
    EraAndStableData link;
    link.Buff = "Move_Dmg_Perc";
    const BuffSetup setup{.user = {.lineUp = {chef, diva, nullptr, comet},
                                   .link = &link,
                                   .trophyBoosts = ParseTrophyBoosts(";C;;Unknown;C"),
                                   .slotBuckets = {{{"A", "B"}, {chef, nullptr, diva}}, {{"A"}, {chef}}}},
                          .opponent = {{chef}}};
    EXPECT_EQ(Preview(setup, User, chef), "link C A ");
    // A is worth 1 health and reaches chef twice, so the value is 2 although the list names it
    // once.
    EXPECT_EQ(BuildPreviewBoosts(setup).For(User, "SS_chef").ApplyHealth(0), 2);
    EXPECT_EQ(Preview(setup, User, diva), "link C ");
    EXPECT_EQ(Preview(setup, User, comet), "");
    EXPECT_EQ(Preview(setup, Opponent, chef), "");
}

TEST_F(BuffSourcesTest, OnlyTheLastStepOfASkinCollectionCounts) {
    const std::string& group = chef->Form->SSGroup->SkinBoostGroupID;
    JsonArray steps;
    // Only the first pair is spelled out, since its type is what the other braces are converted
    // to.
    for (const auto& [count, boost] : {std::pair(1, "A"), {3, "B"}, {5, "C"}}) {
        steps.push_back(JsonObject{{"SkinBoostGroupID", group}, {"SkinCount", count}, {"BoostID", boost}});
    }
    SkinBoostsDataManager::Instance().LoadText(WriteJson(steps));
    EXPECT_EQ(Preview({.user = {{chef}}}, User, chef), "A ");
    // Two acquired ids are enough for the step at 3, and none was needed for the step at 1, so the
    // count is one more than the acquired ids. B then stands alone: a later step replaces the
    // earlier one instead of adding to it.
    chef->acquiredSkinIDs = {"one", "two"};
    EXPECT_EQ(Preview({.user = {{chef}}}, User, chef), "B ");
}

// Both trainer rows belong to SS_oma and differ in whom they serve. The opponent gets the Computer
// row in the setup's default mode and the Player row in FF, while the user's side gets the Player
// row.
TEST_F(BuffSourcesTest, AnOpponentsTrainersCountAsAPlayersOnlyInPvpAndFeuds) {
    chef->Trainers = {Trainer{"CH_oma", 100}};
    BuffSetup setup{.user = {{chef}}, .opponent = {{chef}}};
    EXPECT_EQ(Preview(setup, User, chef), "Player ");
    EXPECT_EQ(Preview(setup, Opponent, chef), "Computer ");
    setup.mode = MatchMode::FF;
    EXPECT_EQ(Preview(setup, Opponent, chef), "Player ");
}

// With 1000 health, a bonus of 300 and a quarter left, an opponent stands at 1300 / 4 = 325, but a
// player's wrestler at 250 + 300 = 550. The margin of 1 allows for rounding. A wrestler at 0 stays
// at 0, so the bonus never revives him. HP() keeps giving the full health after SetCurrentHP,
// which the sums rely on.
TEST_F(BuffSourcesTest, AHurtOpponentKeepsHisShareOfTheRaisedHealth) {
    chef->Trainers = {Trainer{"CH_oma", 100}};
    const BuffTables buffs = BuildPreviewBoosts({.mode = MatchMode::FF, .user = {{chef}}, .opponent = {{chef}}});
    EXPECT_EQ(GetWrestlerHealthBoost(buffs, Opponent, *chef).current, chef->HP() + 300);

    chef->SetCurrentHP(chef->HP() / 4);
    EXPECT_NEAR(GetWrestlerHealthBoost(buffs, Opponent, *chef).current, (chef->HP() + 300) / 4, 1);
    EXPECT_EQ(GetWrestlerHealthBoost(buffs, Opponent, *chef).max, chef->HP() + 300);
    EXPECT_EQ(GetWrestlerHealthBoost(buffs, User, *chef).current, chef->HP() / 4 + 300);
    EXPECT_EQ(GetWrestlerHealthWithTrainerBuffR15(*chef).current, chef->HP() / 4 + 300);

    chef->SetCurrentHP(0);
    EXPECT_EQ(GetWrestlerHealthBoost(buffs, User, *chef).current, 0);
    EXPECT_EQ(GetWrestlerHealthWithTrainerBuffR15(*chef).current, 0);
}

TEST_F(BuffSourcesTest, WeaponsAddUpWithoutGrowingAndLockedEffectsWait) {
    chef->WeaponSet = {MakeWeapon("Chair", 1, 3), MakeWeapon("Pan", 1, 0)};
    const BuffSetup setup{.user = {{chef}}};
    const float one = chef->WeaponSet[1]->EffectItems()[0].buffEffect->Value;
    // Building twice shows that the sum of both weapons is not written back into a weapon's own
    // buff, where a second build would find it already raised.
    for (int build = 0; build < 2; ++build) {
        EXPECT_FLOAT_EQ(BuildPreviewBoosts(setup).GetBuffs(User, "SS_chef").at(0).Value, 2 * one);
    }
    EXPECT_EQ(Preview(setup, User, chef), "WFX_RedGems ");
    // The Chair's WFX_Health is tied to weapon level 3, so it was missing at level 1 and appears
    // now.
    chef->WeaponSet = {MakeWeapon("Chair", 3, 3)};
    EXPECT_EQ(Preview(setup, User, chef), "WFX_RedGems WFX_Health ");
}

// The Chair has three effects, and a variant number deals 0, 1 and 2 out among them, each once.
// Three variants can be ordered in six ways, and number 6 falls back to zeros. The fourth digit
// asks for an effect the Chair does not have and is 0, as are all digits of the Pan with its
// single effect.
TEST_F(BuffSourcesTest, AWeaponsVariantNumberDealsOutTheVariantsOfItsEffects) {
    const auto variants = [&](std::string_view id, int variantNo) {
        std::string text;
        for (int effect = 0; effect < 4; ++effect) {
            text += std::to_string(WeaponEffectGroup::GetVariantParameterIndex(*MakeWeapon(id, 1, variantNo), effect));
        }
        return text;
    };
    EXPECT_EQ(variants("Chair", 0), "2010");
    EXPECT_EQ(variants("Chair", 3), "0120");
    EXPECT_EQ(variants("Chair", 6), "0000");
    EXPECT_EQ(variants("Pan", 0), "0000");
}

// The preview for level 5, with its colour tags taken out, must read exactly like the description
// of a real level 5 weapon. Both need the same variant number, or their parameters would differ.
// Effect 0 is a buff and effect 2 an ability, so both kinds are covered.
TEST_F(BuffSourcesTest, AWeaponsPreviewShowsWhatItsEffectsWillBeAtThatLevel) {
    const WeaponPtr chair = MakeWeapon("Chair", 1, 3);
    EXPECT_EQ(chair->EffectItems()[2].Ability->AbilityLevel(), 1);
    for (const int effect : {0, 2}) {
        const std::string preview = chair->GetEffectPreviewDescription(effect, 5, "gold");
        EXPECT_THAT(preview, testing::HasSubstr("<color=gold>"));
        EXPECT_EQ(ReplaceAll(ReplaceAll(preview, "<color=gold>", ""), "</color>", ""),
                  MakeWeapon("Chair", 5, 3)->GetEffectDescription(effect));
    }
}

}  // namespace
