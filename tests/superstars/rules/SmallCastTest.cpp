/*
 * Builds a small, fixed game world for tests: table files held as text, a player whose rank,
 * currencies and belongings are plain fields, and a clock that moves when a test tells it to. The
 * fixture's constructor copies the table texts, takes over the device clock and loads the tables,
 * so a test body starts with everything ready. Wrestlers recruited through the player get him as
 * owner and from then on read his rank and amounts live. A test that needs other table rows
 * replaces a whole file, which loads everything again, and then makes its wrestlers.
 */
#include "superstars/rules/SmallCastTest.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "profile/tables/RecipeData.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/lineups/BotConstructionData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"
#include "superstars/tables/upgrades/TrainerData.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

/// Each of the eleven levels takes 100 experience.
constexpr char levels[] = R"([{"xp": 100, "r": 2}, {"xp": 100, "r": 3}, {"xp": 100}, {"xp": 100}, {"xp": 100},
    {"xp": 100}, {"xp": 100}, {"xp": 100}, {"xp": 100}, {"xp": 100}, {"xp": 100}])";

// The numbers are chosen so that sums can be checked by eye. Level power runs from 100 to 1100
// over levels 1 to 11, so each level is worth 100; move power runs from 10 to 100, so each of ten
// move levels is worth 10. One Banana gives 50 experience, half a level, and three Rags make one
// Tape. The gear tiers of SS_ann stand in the order 2, 1, 3, so code that trusts the order of the
// rows fails. Changing a value here shifts expected results in many tests.
const TextTables::Files smallCast = {
    {"db_MiscParams.json", R"([
        {"Parameter": "WrestlerRarityMax", "Value": 3}, {"Parameter": "TrainerSlotsMax", "Value": 2},
        {"Parameter": "VornGearSlotCount", "Value": 2}, {"Parameter": "VornLevelGraceProgressionCap", "Value": 3},
        {"Parameter": "HealthPackHealAmount", "Value": 25}, {"Parameter": "HealthPackRemoveInjuryCost", "Value": 2},
        {"Parameter": "InjuryTimeInMin_1Star", "Value": 30}, {"Parameter": "Power_MaxLevelForCalcFromLevel", "Value": 11},
        {"Parameter": "PowerMin_FromLevel_1Star", "Value": 100}, {"Parameter": "PowerMax_FromLevel_1Star", "Value": 1100},
        {"Parameter": "PowerMin_FromMove_1Star", "Value": 10}, {"Parameter": "PowerMax_FromMove_1Star", "Value": 100}])"},
    {"db_Currency.json", R"([{"CurrencyID": "SoftCurrency"}, {"CurrencyID": "HealthPack"}, {"CurrencyID": "Tape"},
        {"CurrencyID": "Rag"}, {"CurrencyID": "Banana"}, {"CurrencyID": "Shard_ann"}])"},
    {"db_Recipes.json", R"([{"ID": "Tape", "out": "Tape:1", "in": "Rag:3"}])"},
    {"db_VornLevels.json", levels},
    {"db_WeaponLevels.json", levels},
    {"db_VornXPCurrencyValues.json", R"([{"cid": "Banana", "xp": 50}])"},
    {"db_Ability.json",
     R"([{"ID": "Slam_1", "b0": "10", "b1": "Red", "a3": "P"}, {"ID": "Kick_1", "b0": "10", "b1": "Blue"},
        {"ID": "Hold_1", "b0": "10", "b1": "Green"}, {"ID": "Dive_1", "b0": "10"}, {"ID": "Slam_2", "b0": "10"},
        {"ID": "Kick_2", "b0": "10"}])"},
    {"db_PassiveAbility.json", R"([{"ID": "Pas_1Star_Rage"}, {"ID": "Pas_2Star_Rage"}])"},
    {"db_AbilityUpgradeCost.json", R"([{"ID": "2_P", "c": "SoftCurrency:10"}])"},
    {"db_EraAndStableGroup.json", R"([{"ID": "Color_Red", "Name": "Mighty"}, {"ID": "Color_Blue", "Name": "Nimble"},
        {"ID": "Era_Old", "Name": "Old", "LinkCategory": "Era", "LinkResultValue1": "15", "LinkResultValue2": "Red",
         "Description": "<GroupName> +<Val1> <Val2>"},
        {"ID": "Shatter_Pair", "LinkCategory": "Ironhold"},
        {"ID": "Shatter_Week", "LinkCategory": "TimedEvent", "StartTime": "2030-01-02", "EndTime": "2030-01-09"}])"},
    {"db_RPS.json", R"([{"ID": "Color_Red", "StrongAgainst": "Color_Blue", "DamageBonusPercent": 20}])"},
    {"db_SkinVisual.json", R"([{"a0": "Plain", "a4": "ann", "a6": "face"}, {"a0": "Gala", "a4": "gala"}])"},
    {"db_Skins.json", R"([{"SkinID": "Skin_Gala", "SSGroupID": "SS_ann", "SkinVisualsID": "Gala", "Cost": "Tape"}])"},
    {"db_SSGroup.json", R"([{"ID": "SS_ann", "a0": "The Zed", "b1": "Ann", "b6": "Chair", "d1": "Plain"},
        {"ID": "SS_bob", "a0": "Ärger"}, {"ID": "SS_cat", "a0": "Theo"}])"},
    {"db_Wrestler.json", R"([
        {"ID": "ann", "e8": "SS_ann", "a0": "1", "e5": "2", "a7": "11", "a1": "Color_Red", "a2": "Era_Old",
         "b0": "100", "b1": "1100", "b4": "200", "b5": "1200", "b14": "0", "e4": "0.5", "b15": "2",
         "c0": "Slam_1", "c1": "Hold_1", "d1": "5", "c2": "Kick_1", "e0": "Pas_1Star_Rage", "f1": "Shard_ann", "f2": "10"},
        {"ID": "ann2", "e8": "SS_ann", "a0": "2", "a7": "11", "b0": "200", "b1": "2200", "b14": "1",
         "c0": "Slam_1", "c1": "Hold_1", "d1": "5", "c2": "Kick_1", "c3": "Dive_1"},
        {"ID": "bob", "e8": "SS_bob", "a7": "11", "a1": "Color_Blue", "c0": "Kick_1"},
        {"ID": "cat", "e8": "SS_cat", "a0": "3", "a7": "1", "b0": "70", "b1": "90", "c0": "Hold_1"}])"},
    {"db_Poster.json",
     R"([{"PosterID": "Poster_ann", "WrestlerToUnlock": "ann", "DefaultSkin": "Plain", "Portrait": "p"}])"},
    {"db_TrainerBuffDesc.json", R"([{"ID": "Gem_Dmg_Perc"}, {"ID": "Health_Perc"}, {"ID": "Move_Dmg_Perc"},
        {"ID": "Move_StartCharge_Abs"}])"},
    {"db_Boost_Tesk.json", R"([
        {"ID": "Red10", "BuffType": "Gem_Dmg_Perc", "BoostResultValue1": "10", "BoostResultValue2": "Red"},
        {"ID": "Health20", "BuffType": "Health_Abs", "BoostResultValue1": "20"},
        {"ID": "Moves5", "BuffType": "Move_Dmg_Perc", "BoostResultValue1": "5"}])"},
    {"db_VornGear.json", R"([
        {"gid": "SS_ann", "a0": "2", "a1": "50", "a2": "200", "b0": "Tape:2", "c0": "Red10", "b1": "Tape:2", "c1": "Red10"},
        {"gid": "SS_ann", "a0": "1", "a1": "20", "a2": "60", "b0": "Tape:1", "c0": "Red10", "b1": "Tape:1",
         "c1": "Health20", "d1": "level:2", "e0": "Moves5"},
        {"gid": "SS_ann", "a0": "3", "a1": "0", "a2": "0"}])"},
    {"db_WeaponEffect.json", R"([{"ID": "Sharp", "b": "Gem_Dmg_Perc", "c": "Red", "d0": 0.1, "d1": 1.0}])"},
    {"db_Weapon.json",
     R"([{"ID": "Chair", "a5": "Red", "a7": "10", "e0": "100", "e1": "1000", "c0": "Sharp", "d0": "wlevel:3"},
        {"ID": "Twig", "a5": "Red", "a7": "2", "e0": "10", "e1": "20"}, {"ID": "Straw", "a5": "Red", "e1": "5"}])"},
    {"db_Trainer.json", R"([
        {"ID": "High", "a": "SS_bob", "b": "1000", "e": "Health_Perc", "g": "0.1"},
        {"ID": "Low", "a": "SS_bob", "c": "999", "e": "Move_StartCharge_Abs", "f": "Green", "g": "2"},
        {"ID": "Boss", "a": "SS_bob", "b": "500", "d": "AI", "e": "Health_Perc", "g": "0.5"}])"},
    {"db_WrestlerLinks.json", R"([{"Link": "Era_Old", "SS1": "SS_ann"}, {"Link": "Era_Old", "SS1": "SS_cat"},
        {"Link": "Shatter_Pair", "SS1": "SS_ann", "SS2": "SS_bob"}, {"Link": "Shatter_Week", "SS1": "SS_cat", "SS2": "SS_bob"},
        {"Link": "NoLink", "SS1": "SS_ann"}])"},
    {"db_BotConstruction.json", R"([{"ID": "Bots", "TalentScoreMin": 0, "TalentScoreMax": 999, "Rarity": 1},
        {"ID": "Bots", "TalentScoreMin": 1000, "TalentScoreMax": 1999, "Rarity": 2}])"},
};

}  // namespace

int TestOwner::GetCurrencyAmount(std::string_view currencyID) const {
    // The map's transparent comparison lets a string view be looked up without building a string.
    // A currency that was never set counts as 0 instead of being an error.
    const auto found = amounts.find(currencyID);
    return found == amounts.end() ? 0 : found->second;
}

WeaponPtr TestOwner::FindWeapon(std::string_view uniqueID) const {
    // The projection reads UniqueID through each shared pointer, so the list must not hold a null
    // entry. An unknown ID gives null, which is how a test can name a weapon the player does not
    // own.
    const auto found = std::ranges::find(weapons, uniqueID, &WeaponItem::UniqueID);
    return found == weapons.end() ? nullptr : *found;
}

WrestlerItem& TestOwner::Recruit(std::string_view wrestlerID) {
    // The returned reference is to the wrestler, not to the slot in the roster. It stays valid
    // when a later call makes the vector grow, because only the shared pointers move.
    WrestlerItem& wrestler = *roster.emplace_back(std::make_shared<WrestlerItem>(wrestlerID));
    // The owner is what ties the wrestler to the player's rank. One built without an owner is not
    // held back by it: 450 experience then gives level 5 whatever rank the player has.
    wrestler.SetOwner(this);
    return wrestler;
}

// The lambda reads now at every call, so Wait takes effect at once for code that asks for the
// time. The member now is declared before clock, so it is set before the clock is held and
// outlives the hold when the fixture is destroyed.
SmallCastTest::SmallCastTest() : tables(smallCast), clock(QZUtils::HoldDeviceClock([this] { return now; })) {
    LoadTables();
}

// The new text takes the place of the whole file and is not merged with it: after replacing
// db_MiscParams.json with one parameter, the other parameters of the fixture are gone.
// Replacements add up over several calls, because the changed copy stays in tables. Use wrestlers
// and weapons made after the call, as the tests do, since those made earlier were built from the
// old rows.
void SmallCastTest::ReloadWith(std::string fileName, std::string json) {
    tables.files[fileName] = std::move(json);
    // Unloading has to come between the change and the load, so that the tables are read anew from
    // the changed text.
    Tables::UnloadAll();
    LoadTables();
}

void SmallCastTest::LoadTables() {
    const Tables::List wanted = {&MiscParams::Instance(),
                                 &VornLevelDataManager::Instance(),
                                 &VornXPCurrencyValuesDataManager::Instance(),
                                 &VornGearDataDataManager::Instance(),
                                 &WeaponDataManager::Instance(),
                                 &TrainerDataManager::Instance(),
                                 &WrestlerLinksDataManager::Instance(),
                                 &BotConstructionDataManager::Instance(),
                                 &RPSDataManager::Instance(),
                                 &RecipeDataManager::Instance(),
                                 &AbilityUpgradeCostDataManager::Instance()};
    // The tables load in the order of the list, parameters first. Wrestlers and moves have files
    // in the fixture but no entry of their own here.
    for (DataManagerCore* table : wanted) Tables::Load(*table, tables);
}
