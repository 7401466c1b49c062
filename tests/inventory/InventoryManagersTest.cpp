/*
 * Tests the rules behind the inventory without its screens: which consumables go into the free
 * slots, which boosts each side gets, and how much health a wrestler brings. The managers work on
 * global state, so each test first writes the stock, selection, line-ups or match kind, then calls
 * them and reads the result. The fixture loads the tables and builds the managers before it makes
 * the two wrestlers.
 */
#include "battle/IBattle.h"
#include "battle/fight/MatchKind.h"
#include "core/tables/ContentFolder.h"
#include "inventory/BoostController.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "modes/fightcards/IFightCards.h"
#include "profile/PlayerInfoScript.h"
#include "social/feud/IFeud.h"
#include "superstars/LinkBonusController.h"
#include "superstars/rules/WrestlerItem.h"
#include "tests/support/SceneTest.h"
#include "tests/support/TextTables.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::Not;
using Selection = ConsumableSelectionManager;

namespace {

// Plays the battle, the fight card and the feud in one component. Tests add it to the root and
// hand it to nobody, so the managers have to find it in the scene; until then they work without
// any of the three.
class Surroundings : public Component, public IBattle, public IFightCards, public IFeud {
public:
    std::vector<SlotBucket> buckets;

    Usefulness IsUsefulInBattle(const ConsumableData&) const override {
        return {UsefulReason::NOT_USEFUL_ABILITY_ALREADY_FULL};
    }
    std::vector<SlotBucket> GetCurrentSlotBuckets() const override { return buckets; }
    std::string GetTrophyBoostText() const override { return "Boost_Trophy_1"; }
};

class InventoryManagersTest : public SceneTest {
protected:
    InventoryManagersTest() {
        Tables::LoadAll(ContentFolder::Demo());
        root = Build(R"({"children": [{"class": "PlayerInfoScript"}, {"class": "BoostController"},
                                      {"class": "LinkBonusController"}]})");
        Pending().PlayerWrestlers = {std::make_shared<WrestlerItem>("CH_comet")};
        Pending().OpponentWrestlers = {std::make_shared<WrestlerItem>("CH_boogie")};
    }

    static GameStateData& Pending() { return GameStateData::Current(); }
    static std::vector<std::string>& Selected() { return GRPlayerData::Current().SelectedConsumableIDs; }

    // As a member it is made before the constructor body loads the tables, and it lasts as long as
    // the test.
    TextTables tables;
    Ref<SceneObject> root;
};

TEST_F(InventoryManagersTest, FreeSlotsTakeUsefulThenPlentifulConsumablesButNoLevelBoosters) {
    // Usefulness ranks above amount. Yellow (9) and Heal (3) are useful and come first, by amount;
    // the last slot goes to Green (20) ahead of Black (5), though neither is useful. The 99
    // shuffles would win on amount alone but are not considered.
    GRResourceData::Current().CurrencyInventory = {{"Consumable_Heal", 3},
                                                   {"Consumable_Fill_Yellow", 9},
                                                   {"Consumable_Fill_Green", 20},
                                                   {"Consumable_Fill_Black", 5},
                                                   {"Consumable_InMatch_Shuffle", 99}};
    Selected() = {"", "", ""};
    Selection::CleanSelectedConsumables();
    Selection::AutoEquipConsumables();
    EXPECT_THAT(Selected(), ElementsAre("Consumable_Fill_Yellow", "Consumable_Heal", "Consumable_Fill_Green"));
    // True because of Green, which was taken only to fill the third slot.
    EXPECT_TRUE(Selection::HasAnyUselessSelections());
}

TEST_F(InventoryManagersTest, CleaningKeepsOnlyWhatCanGoIntoAFight) {
    GRResourceData::Current().CurrencyInventory = {{"Consumable_Heal", 1}};
    // Four entries go in and three slots come out. Only Heal is in stock, so there is nothing to
    // fill the other two with.
    Selected() = {"", "Unknown", "Consumable_Paint", "Consumable_Heal"};
    Selection::CleanSelectedConsumables();
    Selection::AutoEquipConsumables();
    Selection::FillSelectionsToMax();
    EXPECT_THAT(Selected(), ElementsAre("Consumable_Heal", "", ""));
    // An index past the slots gives an empty id instead of failing.
    EXPECT_EQ(Selection::GetSelectedId(5), "");

    EXPECT_FALSE(Selection::HasAnyUselessSelections());
    // The selection does not change here. Heal becomes useless only because a battle is now there
    // to say that the ability is already full.
    root->AddComponent<Surroundings>();
    EXPECT_TRUE(Selection::HasAnyUselessSelections());
}

TEST_F(InventoryManagersTest, ThePlayerGetsTheTrophyAndOnAFightCardItsBuckets) {
    const WrestlerPtr own = Pending().PlayerWrestlers[0];
    const WrestlerPtr other = Pending().OpponentWrestlers[0];
    // Both wrestlers are in the bucket, so the last check below shows that the side matters and
    // not just the membership.
    root->AddComponent<Surroundings>()->buckets = {{{"Boost_Card_Health"}, {own, other}}};
    const Ref<BoostController> controller = BoostController::Instance();
    // Works the boosts out anew at each call, so that a change of the match kind in between takes
    // effect.
    const auto preview = [&](PlayerType side, const WrestlerPtr& wrestler) {
        controller->UpdatePreviewBoosts(Pending().PlayerWrestlers, Pending().OpponentWrestlers);
        return controller->GetPreviewBuffs(side, *wrestler);
    };
    const auto trophy = Contains(Field(&BuffData::BuffID, "Boost_Trophy_1"));
    const auto card = Contains(Field(&BuffData::BuffID, "Boost_Card_Health"));

    EXPECT_THAT(preview(PlayerType::User, own), AllOf(trophy, Not(card)));
    // The buckets were there all along; only this kind of match makes them count.
    Pending().Kind = std::make_shared<MatchKind>(MatchMode::FC);
    EXPECT_THAT(preview(PlayerType::User, own), AllOf(trophy, card));
    EXPECT_THAT(preview(PlayerType::Opponent, other), AllOf(Not(trophy), Not(card)));
}

TEST_F(InventoryManagersTest, TheBadgeCountsASidesOwnLinkButNoGear) {
    WrestlerItem& own = *Pending().PlayerWrestlers[0];
    const WrestlerItem& other = *Pending().OpponentWrestlers[0];
    const Ref<BoostController> controller = BoostController::Instance();
    const auto countBadges = [&] {
        controller->UpdatePreviewBoosts(Pending().PlayerWrestlers, Pending().OpponentWrestlers);
        return std::pair(controller->GetBoostCountOfWrestler(PlayerType::User, own),
                         controller->GetBoostCountOfWrestler(PlayerType::Opponent, other));
    };
    // The counts before the change are the baseline, so the test does not depend on how many
    // boosts the demo tables give.
    const auto [ownBefore, otherBefore] = countBadges();

    own.GearLevel = 3;
    // This is the opponent's link, so only the second count goes up by one. The gear level must
    // leave the first count alone, although the gear buff does appear in the preview below.
    LinkBonusController::Instance()->p2_active_link.emplace(*EraAndStableDataManager::Instance().GetData("Era_Neon"));
    EXPECT_EQ(countBadges(), std::pair(ownBefore, otherBefore + 1));
    EXPECT_THAT(controller->GetPreviewBuffs(PlayerType::User, own),
                Contains(Field(&BuffData::Source, BuffSource::Gear)));
}

TEST_F(InventoryManagersTest, AQuestScalesTheHealthOfItsOwnOpponentsOnly) {
    BattleQuest quest;
    quest.AIStatsFactors.fill(0.5f);
    Pending().SetActiveQuest(quest);
    const auto getHealth = [](PlayerType side, const WrestlerPtr& wrestler) {
        return BoostController::Instance()->GetHealthInBattle(side, wrestler).max;
    };
    const WrestlerPtr other = Pending().OpponentWrestlers[0];
    // Adding 1 before halving rounds a half up: 101 would give 51, and 100 gives 50.
    EXPECT_EQ(getHealth(PlayerType::Opponent, other), (other->HP() + 1) / 2);
    // Same id but another object, and it keeps its full health: the factor belongs to the
    // wrestlers in the line-up, not to everyone of that name.
    EXPECT_EQ(getHealth(PlayerType::Opponent, std::make_shared<WrestlerItem>("CH_boogie")), other->HP());
    EXPECT_EQ(getHealth(PlayerType::User, Pending().PlayerWrestlers[0]), Pending().PlayerWrestlers[0]->HP());
}

}  // namespace
