/*
 * Checks the rules of a wrestler and his weapons against the small cast: level and talent, gear,
 * moves, promotion, health over time, and the records that carry all this between server, player
 * and opponents. Most expectations are written as sums, so each part of a total can be traced to a
 * table value. Many tests change one wrestler step by step, and later lines rely on the state that
 * earlier ones left. Whether a wrestler has an owner matters throughout: with one, the player's
 * rank and amounts apply, and without one they do not.
 */
#include "inventory/rules/BoostItem.h"
#include "superstars/rules/SmallCastTest.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/looks/SkinVisualData.h"

using testing::ElementsAre;

namespace {

using WrestlerItemTest = SmallCastTest;

// Level 6 is halfway from 1 to 11. On a straight line ann would have 600 there, but her form's
// curve bends and gives 514, while ann2 has the exact middle of 200 and 2200. The form cat has a
// single level, so there is no span to divide by, and she keeps her starting value of 70.
TEST_F(WrestlerItemTest, StatsGrowAlongTheFormsCurve) {
    const struct {
        const char* form;
        int level;
        int health;
    } cases[] = {{"ann", 1, 100}, {"ann", 6, 514}, {"ann", 11, 1100}, {"ann2", 6, 1200}, {"cat", 1, 70}};
    for (const auto& [form, level, health] : cases) {
        WrestlerItem wrestler(form);
        wrestler.SetLevel(level);
        EXPECT_EQ(wrestler.HP(), health) << form << " at level " << level;
    }
}

// The form ends at level 2 while the grace level is 20, so 5000 experience carries the wrestler
// past the end of his curve. His health must stop at the largest int instead of wrapping round.
TEST_F(WrestlerItemTest, AGraceLevelFarAboveTheFormsLastOverflowsNoStatAndIsNoAim) {
    ReloadWith("db_MiscParams.json", R"([{"Parameter": "VornLevelGraceProgressionCap", "Value": 20}])");
    ReloadWith("db_Wrestler.json", R"([{"ID": "short", "a7": "2", "b0": "100", "b1": "9000"}])");
    player.rank = 1;
    WrestlerItem& wrestler = player.Recruit("short");
    wrestler.Xp = 5000;
    EXPECT_EQ(wrestler.HP(), std::numeric_limits<int>::max());

    wrestler.Xp = 0;
    player.amounts["Banana"] = std::numeric_limits<int>::max();
    // The grace level lifts what experience may reach, but the level one can train towards still
    // ends at the form's last, 2.
    EXPECT_EQ(wrestler.GetMaxLevelWithCurrentInventory(), 2) << "Nobody trains him past it.";
}

// Talent has to be worked out from the present state, since nothing here tells the wrestler that
// the rank, a move, the gear or a weapon's experience has changed.
TEST_F(WrestlerItemTest, TalentFollowsEveryChangeWithoutBeingTold) {
    player.rank = 4;
    WrestlerItem& ann = player.Recruit("ann");
    EXPECT_EQ(ann.Talent(), 100 + 2 * 10);
    // 1000 experience is enough for level 11, but rank 4 holds the level at 4, hence 400. Raising
    // the rank to 6 frees two more levels without touching the experience.
    ann.Xp = 1000;
    EXPECT_EQ(ann.Talent(), 400 + 20);
    player.rank = 6;
    EXPECT_EQ(ann.Talent(), 600 + 20);
    // Kick_1 is equipped and goes from 10 to 100. Hold_1 is raised as well but is not in the
    // loadout, so the moves add 100 + 10.
    ann.moves.SetAbilityLevel("Kick_1", 10);
    ann.moves.SetAbilityLevel("Hold_1", 10);
    EXPECT_EQ(ann.Talent(), 600 + 110) << "Only equipped moves count.";
    // Being on tier 2 means tier 1 is complete: two slots of 20 and 60 for the finished tier make
    // 100. The first slot filled in tier 2 then adds its own 50.
    ann.GearLevel = 2;
    EXPECT_EQ(ann.Talent(), 710 + 100);
    ann.GearSlotState.set(1);
    EXPECT_EQ(ann.Talent(), 810 + 50);
    ann.UpdateEquippedWeapon(std::make_shared<WeaponItem>("Chair", 0, 0));
    EXPECT_EQ(ann.Talent(), 860 + 100);
    // 300 experience puts the Chair at level 4, worth 400. The change is made on the weapon
    // itself, and the wrestler's talent still follows.
    ann.WeaponSet[0]->Xp = 300;
    EXPECT_EQ(ann.Talent(), 860 + 400);
}

// The cap is the larger of the rank, 1, and the grace level, 3.
TEST_F(WrestlerItemTest, TheOwnersRankCapsTheLevelButNotBelowTheGraceLevel) {
    player.rank = 1;
    WrestlerItem& ann = player.Recruit("ann");
    // One Banana brings 50 of the 100 experience needed, so it is enough only when the wrestler
    // already has the other 50.
    player.amounts["Banana"] = 1;
    EXPECT_FALSE(ann.CanLevelup());
    ann.Xp = 50;
    EXPECT_TRUE(ann.CanLevelup());
    // The largest int times 50 does not fit in an int, so the total experience on hand must be
    // worked out without overflow.
    player.amounts["Banana"] = std::numeric_limits<int>::max();
    EXPECT_EQ(ann.GetMaxLevelWithCurrentInventory(), 3);

    ann.Xp = 5000;
    EXPECT_EQ(ann.Level(), 3);
    EXPECT_TRUE(ann.IsLevelCapped());
    EXPECT_FALSE(ann.IsMaxLevel());
    // A bot has no rank to respect, so the same experience now counts up to the form's last level.
    ann.IsBot = true;
    EXPECT_EQ(ann.Level(), 11);
}

// Percentages are added before they are applied: two boosts of 10 percent turn 200 into 240, not
// 242. Gem and health boosts go into the stats and are left out of the persistent buffs, or they
// would count twice.
TEST_F(WrestlerItemTest, GearBoostsAddUpOnTheBaseStatsAndTheOthersStayBuffs) {
    WrestlerItem ann("ann");
    ann.GearSlotState.set(0);
    EXPECT_EQ(ann.GetStatForGemType(GemType::Red), 220);
    EXPECT_EQ(ann.HP(), 100);
    EXPECT_THAT(ann.PersistentBuffs(), testing::IsEmpty());

    // The first slot stays filled, now in tier 2, and tier 1 counts as complete. That brings both
    // its slot boosts, Red10 and Health20, and also Moves5, which did not yet apply while the tier
    // was unfinished.
    ann.GearLevel = 2;
    EXPECT_EQ(ann.GetStatForGemType(GemType::Red), 240);
    EXPECT_EQ(ann.GetStatForGemType(GemType::White), 0);
    EXPECT_EQ(ann.HP(), 120);
    EXPECT_THAT(ann.PersistentBuffs(), ElementsAre(testing::Field(&BoostItem::ID, "Moves5")));
}

TEST_F(WrestlerItemTest, AGearSlotSaysWhatThePlayerCanDoAboutIt) {
    using enum GearSlotState;
    // The second slot asks for level 2, so at level 1 it reports the locked form of each state.
    // Locked slots do not count for the badge. In the last row one Tape gives a badge of 2,
    // because each slot is judged by itself and nothing is set aside for the other.
    const struct {
        int tape, rags, level;
        GearSlotState first, second;
        int badge;
    } cases[] = {{0, 0, 1, GEAR_FIND, GEAR_LOCKED_FIND, 0},
                 {0, 3, 1, GEAR_CRAFT, GEAR_LOCKED_CRAFT, 1},
                 {1, 0, 1, GEAR_EQUIP, GEAR_LOCKED_EQUIP, 1},
                 {1, 0, 2, GEAR_EQUIP, GEAR_EQUIP, 2}};
    WrestlerItem& ann = player.Recruit("ann");
    for (const auto& each : cases) {
        player.amounts = {{"Tape", each.tape}, {"Rag", each.rags}};
        ann.SetLevel(each.level);
        EXPECT_EQ(WrestlerGear::GetGearSlotState(ann, 0), each.first);
        EXPECT_EQ(WrestlerGear::GetGearSlotState(ann, 1), each.second);
        EXPECT_EQ(WrestlerGear::GetGearStackCount(ann), each.badge);
    }

    ann.GearSlotState = 0b11;
    EXPECT_EQ(WrestlerGear::GetGearSlotState(ann, 0), GEAR_EQUIPPED);
    EXPECT_TRUE(WrestlerGear::CanUpgradeGear(ann));
    // Tier 3 has no slots and bob has no gear rows at all; both must give a plain 0.
    ann.GearLevel = 3;
    EXPECT_EQ(WrestlerGear::GetGearStackCount(ann), 0);
    EXPECT_EQ(WrestlerGear::GetGearStackCount(player.Recruit("bob")), 0);

    // In this tier only the second slot exists. An upgrade must wait for that one and must not
    // wait for a slot that can never be filled.
    ReloadWith("db_VornGear.json",
               R"([{"gid": "SS_ann", "a0": "1", "b1": "Tape", "c1": "Red10"}, {"gid": "SS_ann", "a0": "2"}])");
    WrestlerItem& sameAnn = player.Recruit("ann");
    EXPECT_FALSE(WrestlerGear::CanUpgradeGear(sameAnn));
    sameAnn.GearSlotState.set(1);
    EXPECT_TRUE(WrestlerGear::CanUpgradeGear(sameAnn)) << "This tier has no first slot.";
}

// Hold_1 opens at level 5, so a new wrestler's loadout skips it and leaves no gap. In the list of
// all abilities it still shows as unlocked, since that flag goes by the form's rarity and not by
// the level; Dive_1 comes with rarity 2 and is not.
TEST_F(WrestlerItemTest, ANewWrestlerEquipsTheUnlockedMovesAndSeesWhatHigherFormsAdd) {
    WrestlerItem& ann = player.Recruit("ann");
    EXPECT_THAT(ann.moves.Loadout(), ElementsAre("Slam_1", "Kick_1", "", "", ""));
    EXPECT_FALSE(ann.IsInnateCardUnlocked(*ann.moves.GetAbility("Hold_1")));

    std::vector<std::string> all;
    for (const auto& result : ann.GetAllAbilities())
        all.push_back(fmt::format("{} {} {}", result.ability->Form->ID, result.unlock_rarity, result.unlocked));
    EXPECT_THAT(all, ElementsAre("Slam_1 1 true", "Hold_1 1 true", "Kick_1 1 true", "Dive_1 2 false"));
    EXPECT_TRUE(WrestlerItem("ann2").GetAllAbilities(1).empty());

    // The one price row fits only Slam_1 and costs 10 SoftCurrency. After the swap Slam_1 stands
    // second in the loadout, so the answer 1 is a position there, and -1 means that nothing can be
    // upgraded.
    EXPECT_EQ(ann.CanUpgradeAbilityNow(), -1);
    player.amounts["SoftCurrency"] = 10;
    ann.moves.Equip(*ann.Form, std::vector<std::string>{"Kick_1", "Slam_1"});
    EXPECT_EQ(ann.CanUpgradeAbilityNow(), 1);
    EXPECT_EQ(ann.GetAvailableMoveUpgrades(), 1);
}

TEST_F(WrestlerItemTest, ThePreviewOfAPromotionKeepsLevelAndMoveLevels) {
    WrestlerItem ann("ann");
    ann.Xp = 450;
    ann.moves.SetAbilityLevel("Kick_1", 4);
    ASSERT_TRUE(ann.CanPromote());

    // 450 experience is level 5 with 50 to spare. The preview keeps the level but starts it afresh
    // at 400.
    const WrestlerPtr next = ann.CreateNextSS(false);
    EXPECT_EQ(next->Form->ID, "ann2");
    EXPECT_EQ(next->Xp, 400);
    EXPECT_EQ(next->moves.GetAbilityLevel("Kick_1"), 4);
    EXPECT_TRUE(next->IsEvoed());
    EXPECT_FALSE(next->CanPromote());
    EXPECT_EQ(next->CreateNextSS(false), nullptr);
    // With true the preview shows the form fully built up: 1100 for level 11, 100 for each of
    // three moves, and 400 for both gear tiers, 2 * 20 + 60 and 2 * 50 + 200.
    EXPECT_EQ(ann.CreateNextSS(true)->Talent(), 1100 + 3 * 100 + 400);
}

// ann recovers half a point a second, so 20 seconds turn 40 into 50, and the missing 50 need 100
// seconds or two packs of 25.
TEST_F(WrestlerItemTest, HealthComesBackWithTimeAndIsShownOnTheScaleOfTheGear) {
    WrestlerItem ann("ann");
    EXPECT_FALSE(ann.SetCurrentHP(40));
    Wait(20);
    EXPECT_EQ(ann.GetCurrentHP(), 50);
    EXPECT_EQ(ann.GetTimeUntilFullHealth(), 100);
    EXPECT_EQ(ann.GetRequiredHealthPackCountToMaxHealth(), 2);
    // Health20 lifts the maximum to 120. Health keeps its share of the maximum, so half of 100
    // becomes half of 120. A pack then adds its full 25 on the new scale.
    ann.GearSlotState.set(1);
    EXPECT_EQ(ann.GetCurrentHP(), 60);

    ann.health.HealOnce(ann.GetHealthRules());
    EXPECT_EQ(ann.GetCurrentHP(), 85);
    Wait(200);
    EXPECT_EQ(ann.GetCurrentHP(), 120);
    EXPECT_EQ(ann.health.HPUpdatedTime, 0);
}

TEST_F(WrestlerItemTest, AnInjuryLastsItsTimeAndLongerInAFightCard) {
    WrestlerItem ann("ann");
    ann.SetCurrentHP(0);
    EXPECT_EQ(ann.GetRequiredHealthPackCountToMaxHealth(), 2 + 5);
    EXPECT_EQ(ann.GetTimeUntilFullHealth(), 1800 + 200);
    // The injury lasts 30 minutes, and the last second still counts: at 1800 he is injured, at
    // 1801 he is not.
    Wait(1800);
    EXPECT_TRUE(ann.IsInjured());
    ann.health.SetShown(ann.GetCurrentHP(), ann.GetHealthRules());
    EXPECT_EQ(ann.GetTimeUntilRecoveryFromInjury(), 0) << "Storing the present health starts no new injury.";

    Wait(100);
    // Being in a fight card keeps him defeated even though the injury time has passed. Once he is
    // out of it, the 100 seconds since then count as usual.
    ann.InFightCard = true;
    EXPECT_TRUE(ann.isDefeatedFF());
    ann.InFightCard = false;
    EXPECT_EQ(ann.GetCurrentHP(), 50);
    // During a faction feud no health comes back, so 1000 seconds change nothing.
    ann.InFactionFeud = true;
    Wait(1000);
    EXPECT_EQ(ann.GetCurrentHP(), 50);

    ann.InFactionFeud = false;
    ann.SetCurrentHP(0);
    // Setting the clock back leaves the start of the injury far in the future. It must still end
    // 1801 seconds later on the new clock, not after another eleven days.
    Wait(-1'000'000);
    EXPECT_TRUE(ann.IsInjured());
    Wait(1801);
    EXPECT_FALSE(ann.IsInjured()) << "The clock was ahead.";
}

TEST_F(WrestlerItemTest, OddTimesGiveNoMoreThanFullHealthAndNoLessThanOne) {
    WrestlerItem ann("ann");
    ann.SetCurrentHP(40);
    Wait(-100'000);
    EXPECT_EQ(ann.GetCurrentHP(), 100);

    ann.SetCurrentHP(0);
    // One second after the injury only half a point has come back. It is shown as 1, because 0
    // would mean injured again.
    Wait(1801);
    EXPECT_EQ(ann.GetCurrentHP(), 1);

    WrestlerItem withoutRecovery("cat");
    withoutRecovery.SetCurrentHP(1);
    // cat has no recovery rate, so there is nothing to divide by, and the time is the largest int.
    EXPECT_EQ(withoutRecovery.GetTimeUntilFullHealth(), std::numeric_limits<int>::max());
}

// Adding this amount to the present health, or rounding a division up by adding it first, would
// overflow an int.
TEST_F(WrestlerItemTest, APackOfUnlimitedHealthHealsFully) {
    ReloadWith("db_MiscParams.json", R"([{"Parameter": "HealthPackHealAmount", "Value": 2147483647}])");
    WrestlerItem ann("ann");
    ann.SetCurrentHP(40);
    EXPECT_EQ(ann.GetRequiredHealthPackCountToMaxHealth(), 1);
    ann.health.HealOnce(ann.GetHealthRules());
    EXPECT_EQ(ann.GetCurrentHP(), 100);
}

TEST_F(WrestlerItemTest, ARecordCarriesTheWholeWrestlerToAnotherPlayer) {
    player.Recruit("bob").SetLevel(11);
    WrestlerItem& ann = player.Recruit("ann");
    ann.UpdateWrestler(Parse(R"({"UniqueID": 12, "Xp": 450, "GearLevel": 2, "Slot": 1, "CurrentHP": 30,
        "Loadout": ["Hold_1", "Slam_1"], "TrainerIDs": ["", "bob"], "Weapons": [{"ID": "Chair", "UniqueID": "w", "Xp": 300}]})"));
    ann.moves.SetAbilityLevel("Hold_1", 7);
    ann.acquiredSkinIDs = {"Skin_Gala"};
    ann.EquipSkin("Gala");
    ann.Favorite = true;

    // The record goes through text and back, so the test also covers what JSON does to the types.
    // Without an owner the copy is a bot and no rank applies: 450 experience counts as level 5,
    // giving 500, and the trainer bob counts at level 11 with one move, 1110.
    const WrestlerItem copy(Parse(WriteJson(ann.SaveToDict())), nullptr);
    EXPECT_EQ(copy.SaveToDict(), ann.SaveToDict());
    EXPECT_TRUE(copy.IsBot);
    EXPECT_EQ(copy.Talent(), 500 + 70 + 10 + 150 + 400);
    EXPECT_EQ(copy.health.CurrentHP, 30);
    EXPECT_EQ(copy.GetTrainerAt(1)->talent(), 1110);
    EXPECT_EQ(copy.ModelPath(), "Ann/gala/gala");
    EXPECT_TRUE(copy.IsAcquiredSkin(copy.Look()));
}

TEST_F(WrestlerItemTest, AnOddValueOfARecordCostsOnlyItself) {
    WrestlerItem& ann = player.Recruit("ann");
    ann.UpdateWrestler(Parse(R"({"Xp": 450, "CurrentHP": 30, "TrainerIDs": ["bob"], "Weapons": [{"ID": "Chair"}]})"));
    const JsonObject record = ann.SaveToDict();
    for (const auto& field : record) {
        // The ID is left out because a wrestler cannot be built without a known form. For every
        // other field, a wrong type must neither throw nor disturb the experience and health read
        // beside it.
        if (field.key() == "ID") continue;
        for (const JsonValue& odd : {JsonValue("odd"), JsonValue(JsonArray{1}), JsonValue(JsonObject{{"bob", 1}})}) {
            SCOPED_TRACE(fmt::format("{} is {}", std::string_view(field.key()), WriteJson(odd)));
            JsonObject damaged = record;
            damaged[field.key()] = odd;
            const WrestlerItem copy(damaged, nullptr);
            EXPECT_TRUE(copy.Xp == 450 || field.key() == "Xp");
            EXPECT_TRUE(copy.health.CurrentHP == 30 || field.key() == "CurrentHP");
        }
    }
}

// The same objects must live on, since others hold pointers to them: slam is still the wrestler's
// move and has the new level, and bob's trainer entry follows ann to her new ID. Moves that the
// record does not name are dropped, and so is the unknown one.
TEST_F(WrestlerItemTest, APromotionsRecordChangesTheLivingWrestlerAndItsMoves) {
    WrestlerItem& ann = player.Recruit("ann");
    WrestlerItem& bob = player.Recruit("bob");
    bob.UpdateWrestler(Parse(R"({"TrainerIDs": ["ann"]})"));
    const AbilityPtr slam = ann.moves.GetAbility("Slam_1");

    ann.Deserialize(Parse(R"({"ID": "ann2", "InnateCards": [{"ID": "Slam_1", "Level": 3}, {"ID": "Gone"}],
                              "Loadout": ["Gone", "Slam_1"]})"));
    EXPECT_EQ(ann.HP(), 200);
    EXPECT_THAT(ann.moves.AbilitySet, ElementsAre(slam));
    EXPECT_EQ(slam->AbilityLevel(), 3);
    EXPECT_THAT(bob.GetTrainerIDs(), ElementsAre("ann2", ""));

    // The form is looked up before anything is written, so a record that fails leaves both form
    // and experience as they were.
    EXPECT_THROW(ann.Deserialize(Parse(R"({"ID": "nobody", "Xp": 900})")), std::invalid_argument);
    EXPECT_EQ(ann.Form->ID, "ann2");
    EXPECT_EQ(ann.Xp, 0);
}

TEST_F(WrestlerItemTest, AnUpdateSaysWhetherTalentOrWeaponsChanged) {
    WrestlerItem& ann = player.Recruit("ann");
    ann.UniqueId = "5";
    player.weapons = {std::make_shared<WeaponItem>(Parse(R"({"ID": "Chair", "UniqueID": "a"})"), &player),
                      std::make_shared<WeaponItem>(Parse(R"({"ID": "Chair", "UniqueID": "b"})"), &player)};
    // The steps build on each other. The second holds values out of range, of the wrong type or
    // unknown, and all are ignored. Naming weapon a again as an object is no change, while b is
    // one although its talent is the same.
    const std::pair<const char*, bool> steps[] = {
        {R"({"InFightCard": true, "UniqueID": "0", "SkinID": "Skin_Gala"})", false},
        {R"({"Slot": 2, "GearLevel": -1, "GearSlots": "all", "Weapons": ["lost"]})", false},
        {R"({"Slot": 0})", true},
        {R"({"Weapons": ["a"]})", true},
        {R"({"Weapons": [{"ID": "Chair", "UniqueID": "a"}]})", false},
        {R"({"Weapons": ["b"]})", true},
    };
    for (const auto& [record, hasChanged] : steps) EXPECT_EQ(ann.UpdateWrestler(Parse(record)), hasChanged) << record;
    EXPECT_EQ(ann.UniqueId, "5");
    EXPECT_TRUE(ann.IsEquipedSkinVisualDefault());
    EXPECT_EQ(ann.GetEquippedWeapon(), player.weapons[1]);

    // A full record also says what is empty, so it takes off the weapon and clears the gear slots.
    EXPECT_TRUE(ann.UpdateWrestler(WrestlerItem("ann").ToServerRecord()));
    EXPECT_EQ(ann.GetEquippedWeapon(), nullptr);
    EXPECT_EQ(ann.GearSlotState, 0);
}

// A lock that arrives together with a booking belongs to the booking and goes when InFightCard is
// cleared. A lock sent alone stays through records that do not mention it, until one says false.
TEST_F(WrestlerItemTest, TheServerMayLockALookButABookingsLockEndsWithTheBooking) {
    WrestlerItem& ann = player.Recruit("ann");
    for (const auto& [record, isLocked] : {std::pair(R"({"InFightCard": true, "SkinLocked": true})", false),
                                           {R"({"SkinLocked": true})", true},
                                           {R"({"Xp": 5})", true},
                                           {R"({"SkinLocked": false})", false}}) {
        ann.UpdateWrestler(Parse(record));
        ann.InFightCard = false;
        EXPECT_EQ(ann.IsSkinLocked(), isLocked) << record;
    }
}

TEST_F(WrestlerItemTest, NewIdsLieAboveThoseThatWereRead) {
    // The highest ID is shared by all wrestlers, so it is reset first to be free of what other
    // tests read. Reading 12 and then 7 must leave it at 12, which makes the next one 13.
    WrestlerItem::ResetMaxUniqueId();
    player.Recruit("bob");
    const WrestlerItem first(Parse(R"({"ID": "ann", "UniqueID": "12"})"), &player);
    WrestlerItem second(Parse(R"({"ID": "cat", "UniqueID": "7"})"), &player);
    second.AssignUniqueId();
    EXPECT_EQ(second.UniqueId, "13");
    EXPECT_EQ(first.UnlockOrder, 1);
}

TEST_F(WrestlerItemTest, AWeaponsPowerEndsAtItsHighestLevel) {
    const struct {
        const char* id;
        int xp, power, talent;
    } cases[] = {{"Chair", 0, 100, 100}, {"Chair", 300, 400, 400}, {"Chair", 9999, 1000, 1000}, {"Straw", 0, 5, 5}};
    for (const auto& [id, xp, power, talent] : cases) {
        EXPECT_EQ(WeaponItem(id, xp, 0).GetPower(), power) << id << xp;
        EXPECT_EQ(WeaponItem(id, xp, 0).Talent(), talent) << id << xp;
    }

    // Power stops at the weapon's last value, 20, while talent goes on in steps of 10 to 30 for
    // the grace level 3.
    player.rank = 1;
    const WeaponItem beyond(Parse(R"({"ID": "Twig", "Xp": 9999})"), &player);
    EXPECT_EQ(beyond.Level(), 3) << "The grace level lies above the weapon's own limit.";
    EXPECT_EQ(beyond.GetPower(), 20);
    EXPECT_EQ(beyond.Talent(), 30);
}

// The rank asked for is that of the wrestler's owner. One without an owner is an opponent, whose
// rank is not known here, so the effect is open.
TEST_F(WrestlerItemTest, AnEffectThatAsksForARankIsOpenToOpponents) {
    ReloadWith("db_Weapon.json", R"([{"ID": "Chair", "a5": "Red", "c0": "Sharp", "d0": "plevel:5"}])");
    const WeaponItem chair("Chair", 0, 0);
    player.rank = 4;
    EXPECT_FALSE(chair.IsEffectActive(0, player.Recruit("ann")));
    EXPECT_TRUE(chair.IsEffectActive(0, WrestlerItem("ann")));
}

// The effect grows from 0.1 to 1.0 over ten levels, so level 4 gives 0.4, and it opens at weapon
// level 3.
TEST_F(WrestlerItemTest, AWeaponsEffectsGrowWithItAndAStockWeaponHasNone) {
    const WrestlerItem ann("ann");
    WeaponItem chair("Chair", 0, 0);
    EXPECT_FLOAT_EQ(chair.EffectItems().at(0).buffEffect->Value, 0.1f);
    EXPECT_FALSE(chair.IsEffectActive(0, ann));
    chair.Xp = 300;
    EXPECT_FLOAT_EQ(chair.EffectItems().at(0).buffEffect->Value, 0.4f);
    EXPECT_TRUE(chair.IsEffectActive(0, ann));
    EXPECT_TRUE(chair.GetActiveEffect(ann).empty());

    // Asked with true, a wrestler without a weapon shows the one his group names. bob's group
    // names none, so the result is null.
    EXPECT_TRUE(ann.GetEquippedWeapon(true)->EffectItems().empty());
    EXPECT_EQ(WrestlerItem("bob").GetEquippedWeapon(true), nullptr);
}

}  // namespace
