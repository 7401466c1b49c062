/*
 * Checks the rules behind the upgrade screens: trainer contracts, crafting recipes, weapon
 * improvement and weapon filters. In the trainer tests the fixture is itself the owner of the
 * roster. Choices made in the slots stay apart from the contracts until the changes drawn from
 * them are applied. The other tests need no roster and work on the demo tables alone.
 */
#include <gmock/gmock.h>

#include "inventory/rules/WeaponRules.h"
#include "profile/tables/RecipeData.h"
#include "roster/rules/RecipeTrail.h"
#include "roster/rules/TrainerCandidates.h"
#include "roster/rules/TrainerChoices.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

/// Breaking a contract costs 100 coins for Diva Dynamite and Chef Suplex, and 250 for Doctor Boogie.
class TrainerRulesTest : DemoTables, public testing::Test, public IWrestlerOwner {
protected:
    std::span<const WrestlerPtr> GetWrestlers() const override { return roster; }

    WrestlerPtr Recruit(std::string_view formId) {
        roster.push_back(std::make_shared<WrestlerItem>(formId));
        roster.back()->SetOwner(this);
        return roster.back();
    }

    // Makes contracts directly, without going through the slots, so that a test can begin with
    // trainers already in place. The ids stand in slot order, and an empty one leaves its slot
    // free.
    void Set(const WrestlerPtr& trainee, std::vector<std::string> ids) {
        TrainerChanges{*this, {{trainee->Form->ID, std::move(ids)}}}.Apply();
    }

    std::vector<WrestlerPtr> GetShown() const {
        return {slots.GetSelectedTrainer(0), slots.GetSelectedTrainer(1), slots.GetSelectedTrainer(2)};
    }

    // The order of these members matters. Recruit appends to the roster while the next members are
    // being set up, and the slots take comet, so each has to exist before the one that uses it.
    std::vector<WrestlerPtr> roster;
    WrestlerPtr comet = Recruit("CH_comet"), diva = Recruit("CH_diva"), chef = Recruit("CH_chef"),
                boogie = Recruit("CH_boogie");
    TrainerChoices slots{comet};
};

TEST_F(TrainerRulesTest, ATrainerIsShownInOneSlotAndReturnsToHisOwnWhenTheChoiceIsDropped) {
    Set(comet, {"CH_diva", "", ""});
    // Diva holds the contract for slot 0 but is now chosen for slot 1, and so must vanish from
    // slot 0.
    slots.Choose(1, diva);
    EXPECT_THAT(GetShown(), ElementsAre(nullptr, diva, nullptr));
    EXPECT_THAT(slots.GetChangesToSet(1).slotsByTrainee, ElementsAre(Pair("CH_comet", ElementsAre("", "CH_diva", ""))));
    // The move stays within one trainee and breaks no contract, hence no price.
    EXPECT_EQ(slots.GetChangesToSet(1).GetPrice().amount, 0);

    slots.Choose(1, chef);
    // With chef in slot 1 the choice of diva there is dropped, and the contract shows again in
    // slot 0.
    EXPECT_THAT(GetShown(), ElementsAre(diva, chef, nullptr));
    slots.Choose(0, chef);
    EXPECT_THAT(GetShown(), ElementsAre(chef, nullptr, nullptr));
    // This choice equals the existing contract, so there is nothing left to confirm.
    slots.Choose(0, diva);
    EXPECT_FALSE(slots.AnyUnconfirmed());
}

TEST_F(TrainerRulesTest, TakingSomebodyElsesTrainerForAFilledSlotBreaksTwoContracts) {
    Set(comet, {"CH_diva", "", ""});
    Set(chef, {"", "", "CH_boogie"});
    slots.Choose(0, boogie);
    const TrainerChanges changes = slots.GetChangesToSet(0);
    ASSERT_TRUE(changes.IsLegal());
    // Diva has to leave slot 0 for 100, and boogie has to leave the chef for 250.
    EXPECT_EQ(changes.GetPrice().amount, 100 + 250);

    changes.Apply();
    // The choice is still held after the changes are applied. Dropping it works because it now
    // matches the contract.
    slots.DropConfirmed();
    EXPECT_FALSE(slots.AnyUnconfirmed());
    EXPECT_EQ(boogie->GetTrainee(), comet);
    EXPECT_EQ(diva->GetTrainee(), nullptr);
    EXPECT_EQ(chef->GetTrainerCount(), 0);
}

TEST_F(TrainerRulesTest, CandidatesComeByStateThenByTalentAndAFilterKeepsTheCurrentOne) {
    Recruit("CH_yeti");
    Recruit("CH_owl");
    Set(comet, {"CH_diva", "CH_chef", ""});
    Set(chef, {"CH_boogie", "", ""});
    TrainerCandidates candidates{
        .trainee = comet, .current = diva, .lootByGroup = {{"SS_oma", "Box"}, {"SS_owl", "Box"}}};
    const auto list = [&] {
        std::vector<std::string> ids;
        for (const TrainerTileData& entry : candidates.List()) ids.push_back(entry.wrestler->Form->ID);
        return ids;
    };
    // The current trainer leads, followed by the free ones, then boogie who trains the chef, then
    // oma who is not owned but in the loot, and last the chef, who already trains comet in another
    // slot. The owl is in the loot too but owned, so it is listed once among the free.
    EXPECT_THAT(list(), ElementsAre("CH_diva", "CH_owl", "CH_yeti", "CH_boogie", "CH_oma", "CH_chef"));
    candidates.isReversed = true;
    // Reversing swaps the owl and the yeti within their state, while the order of the states
    // remains.
    EXPECT_THAT(list(), ElementsAre("CH_diva", "CH_yeti", "CH_owl", "CH_boogie", "CH_oma", "CH_chef"));
    candidates.filter = TrainerFilter::Gem_Defense;
    candidates.lootByGroup.clear();
    // Nobody else passes the filter, yet the current trainer is kept in view.
    EXPECT_THAT(list(), ElementsAre("CH_diva"));
}

class UpgradeRulesTest : DemoTables, public testing::Test {};

TEST_F(UpgradeRulesTest, CraftingAnInputLeadsBackToItsRecipeOnlyOnceThereIsEnoughOfIt) {
    std::map<std::string, int, std::less<>> amounts;
    // The trail asks for amounts through this function, so later changes to the map reach it
    // without building it again.
    RecipeTrail trail(RecipeDataManager::Instance().GetRecipe("Gear_Tape_3")->Output[0],
                      [&](std::string_view id) { return amounts[std::string(id)]; });
    trail.Explore(trail.GetRecipe()->Input[0]);
    // The recipe needs three of the input: with two the trail stays at the input's own recipe,
    // with three it steps back.
    for (const auto& [held, recipe] : {std::pair(2, "Craft_Gear_Tape_2"), std::pair(3, "Craft_Gear_Tape_3")}) {
        amounts["Gear_Tape_2"] = held;
        trail.LeaveCompleted();
        EXPECT_EQ(trail.GetRecipe()->ID, recipe);
    }
    // Once the wanted item itself is held the trail is done, and at its root there is no recipe to
    // show.
    amounts["Gear_Tape_3"] = 1;
    trail.LeaveCompleted();
    EXPECT_TRUE(trail.IsAtRoot());
    EXPECT_EQ(trail.GetRecipe(), nullptr);
}

TEST_F(UpgradeRulesTest, AnImprovementEndsAtTheWeaponsLastLevel) {
    const WeaponItem guitar("Weapon_Guitar_1", 0, 0);
    // The three entries share one weapon object. Together they bring 2,700,000,000 experience,
    // above the 2,147,483,647 of a 32-bit int, so a plain sum would overflow instead of stopping
    // at level 20.
    const std::vector consumed(3, std::make_shared<WeaponItem>("Weapon_Guitar_1", 900'000'000, 0));
    const WeaponImprovement plan = WeaponRules::PlanImprovement(guitar, consumed);
    EXPECT_TRUE(plan.reachesMaxLevel);
    EXPECT_EQ(plan.newLevel, 20);
    EXPECT_GT(plan.gainedXp, 0);
}

TEST_F(UpgradeRulesTest, AColourFilterReplacesAnotherAndCombinesWithTheRest) {
    using enum WeaponListing::FilterType;
    const WeaponItem guitar("Weapon_Guitar_1", 0, 0);
    WeaponListing listing;
    listing.Toggle(Unequipped);
    listing.Toggle(Red);
    EXPECT_FALSE(listing.Passes(guitar, {}));
    // The guitar is yellow. If red were still set beside yellow it might go on failing, so yellow
    // has to take the place of red, while the filter for unequipped weapons stays and rejects the
    // equipped one below.
    listing.Toggle(Yellow);
    EXPECT_TRUE(listing.Passes(guitar, {}));
    EXPECT_FALSE(listing.Passes(guitar, {.isEquipped = true}));
}

}  // namespace
