/*
 * Checks the demo game's tables against one another: what wrestlers need must be winnable, boxes,
 * bags and quests must be worth their cost, and the ids that parameters name must exist. The
 * GetWorth overloads build on each other, from a reward to a pool to a bag, and give diamonds, so
 * that prices in different currencies can be compared. The tests read the data managers directly,
 * or go through the fixture's list of items made from four of them.
 */
#include <gmock/gmock.h>

#include <set>

#include "battle/board/tables/LevelData.h"
#include "core/params/MiscParams.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/rules/LootRolls.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaWeightTable.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/tables/MissionData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "store/tables/CashContractData.h"
#include "store/tables/ItemParams.h"
#include "store/tables/StoreData.h"
#include "store/tables/StoreParams.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/upgrades/WeaponData.h"
#include "support/DemoTables.h"
#include "support/DropOdds.h"

// What the demo game's tables must say together for a player to get anywhere.

namespace {

// Puts the rows of several managers into one list. The fold calls add once per manager, in the
// order of the template arguments, and each item is constructed from the pointer to its row,
// whatever the row's type.
template <class... Managers>
std::vector<InventoryItem> ListItems() {
    std::vector<InventoryItem> items;
    const auto add = [&](const auto& rows) {
        for (const auto* row : rows) items.emplace_back(row);
    };
    (add(Managers::Instance().GetDatabase()), ...);
    return items;
}

/// In diamonds, for a player who does not have it yet. A poster is worth the shards that recruit its wrestler, and an
/// outfit its price. Props come on top.
float GetWorth(const RewardEntry& reward) {
    // Outfits and posters return before the amount is looked at, so they count once. A poster
    // whose wrestler takes 50 shards of 2 diamonds each is worth 100.
    const InventoryItem& item = reward.ItemRewarded;
    if (item.Skin) return item.Skin->Cost * item.Skin->Currency->HCValue;
    if (!item.Poster) return reward.Amount * reward.GetHCValue();
    const WrestlerData& wrestler = *item.Poster->WrestlerToRecruit;
    return wrestler.UnlockShardCost * wrestler.ShardType->HCValue;
}

// The average worth of one draw, weighted by the rows' weights, which need not add up to anything
// in particular. Weights of 1 and 3 on worths of 100 and 20 give (100 + 60) / 4 = 40. A pool
// without rows yields 0 / 0, which is not a number, and fails any check that it should be at least
// some price.
float GetWorth(std::string_view bagPool) {
    float worth = 0;
    float weights = 0;
    for (const auto& [row, weight] : GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(bagPool)) {
        worth += weight * GetWorth(RewardEntry(row->GetItemID(), row->GetAmount()));
        weights += weight;
    }
    return worth / weights;
}

/// Of a bag that holds as little as it may.
float GetWorth(const GrabBagData& bag) {
    float worth = 0;
    // Each pull has its own pool, and pulls beyond the last pool stay with that one: five pulls
    // from three pools use the indexes 0, 1, 2, 2, 2. A bag with pulls must name at least one
    // pool, because the size minus 1 would wrap around for an empty list.
    for (int i = 0; i < bag.PullCountMin; ++i)
        worth += GetWorth(bag.BagPoolIDs[std::min<size_t>(i, bag.BagPoolIDs.size() - 1)]);
    return worth;
}

class EconomyTest : public testing::Test {
protected:
    // Stands before the items, which are filled from the managers' databases as soon as the
    // fixture is built.
    const DemoTables tables;
    const std::vector<InventoryItem> items =
        ListItems<CurrencyDataManager, PosterDataManager, SkinDataManager, WeaponDataManager>();
};

TEST_F(EconomyTest, EveryItemHasANameAndAPictureAndIsFoundByItsId) {
    for (const InventoryItem& item : items) {
        SCOPED_TRACE(item.GetItemID());
        // The pattern refuses an empty name as well as one that begins with an exclamation mark.
        EXPECT_THAT(item.GetItemName(), testing::MatchesRegex("[^!].*"));
        EXPECT_NE(item.GetIconPath(), "");
        EXPECT_EQ(InventoryItem::FromRewardId(item.GetItemID()).ItemType, item.ItemType);
    }
}

TEST_F(EconomyTest, WhateverAWrestlerNeedsCanBeWon) {
    // Collects ids from the boxes' weight tables, the bags' pools, the contracts' schedules and
    // the missions' bag, and only then compares them with what is needed.
    std::set<std::string> won;
    for (const GachaWeightTable* table : GachaWeightDataManager::Instance().GetDatabase()) {
        for (const RewardEntry& reward : table->AllPossibleRewards) {
            won.insert(reward.GetItemID());
            EXPECT_GE(reward.Amount, 1) << table->ID << " rolls no amount of " << reward.GetItemID();
        }
    }
    for (const GrabBagData* bag : GrabBagDataManager::Instance().GetDatabase()) {
        for (const std::string& pool : bag->BagPoolIDs) {
            // The id comes from the generated item and not from the row, so that an entry which
            // yields no item leaves an empty id for the check below to find.
            for (const auto& [row, weight] : GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(pool))
                won.insert(row->GenerateInventoryItem().GetItemID());
        }
    }
    for (const CashContractData* contract : CashContractDataManager::Instance().GetDatabase()) {
        for (const auto& drop : contract->RewardsSchedule) won.insert(drop.BaseBagData->Currency->ID);
    }
    // This adds the currency that the bag is paid with; its contents came in with the loop over
    // all bags. Both the bag and its currency have to exist.
    won.insert(GrabBagDataManager::Instance().GetData(MissionData::rewardBag)->Currency->ID);
    EXPECT_FALSE(won.contains("")) << "A bag's pool names something that no bag can hold.";

    using enum CurrencyCategoryEnum;
    const std::set needed = {CharacterShard, CharacterXPCurrency, AbilityToken, Gear,
                             Consumable,     SkinShardToken,      BagToken};
    for (const InventoryItem& item : items) {
        // Only currencies can be passed over here. An item whose Currency is null goes on to the
        // check and must be winnable.
        if (item.Currency && !needed.contains(item.Currency->CurrencyCategory)) continue;
        EXPECT_TRUE(won.contains(item.GetItemID())) << item.GetItemID();
    }
}

TEST_F(EconomyTest, EveryKindOfThreadBuysAnOutfit) {
    for (const InventoryItem& item : items) {
        if (!item.IsCurrencyCategory(CurrencyCategoryEnum::SkinShardToken)) continue;
        EXPECT_TRUE(SkinDataManager::Instance().Find([&](const SkinData& skin) {
            return skin.Currency == item.Currency;
        })) << item.GetItemID();
    }
}

TEST_F(EconomyTest, EveryBoxAndBagGivesWhatItPromises) {
    for (const GachaEventData* event : GachaEventDataManager::Instance().GetDatabase()) {
        if (event->ID.ends_with("CHEST")) continue;  // Its row only names it; what it holds is a bag.
        EXPECT_EQ(LootRolls::RollGacha(*event, 10, 1).size(), 10u) << event->ID;
        // An entry may go on after a comma, and the part before the first one is the id.
        for (const std::string& featured : event->FeaturedItemIDs)
            EXPECT_TRUE(event->ContainsItemID(Split(featured, ',')[0])) << event->ID << " features " << featured;
        if (!event->GuaranteedDropWeightTable) continue;
        // A sure drop must also be among the items that the box lists.
        for (const RewardEntry& sure : event->GuaranteedDropWeightTable->AllPossibleRewards)
            EXPECT_TRUE(event->ContainsItemID(sure.GetItemID())) << event->ID << " does not list " << sure.GetItemID();
    }
    for (const GrabBagData* bag : GrabBagDataManager::Instance().GetDatabase()) {
        // Even a bag whose minimum is 0 must give something when it is rolled.
        EXPECT_GE(std::ssize(LootRolls::RollBag(*bag)), std::max(bag->PullCountMin, 1)) << bag->ID;
        // As pulls take the pools in turn, a bag with three pools but a minimum of two pulls could
        // end before the third.
        EXPECT_GE(bag->PullCountMin, std::ssize(bag->BagPoolIDs)) << bag->ID << " may never reach its last pool";
        EXPECT_TRUE(!bag->Currency || bag->Sale.end) << bag->ID << " cannot be bought without an end";
    }
    for (const InventoryItem& item : items) {
        if (!item.IsCurrencyCategory(CurrencyCategoryEnum::BagToken)) continue;
        EXPECT_TRUE(GrabBagDataManager::Instance().GetGrabBagDataByCurrency(item.GetItemID())) << item.GetItemID();
    }
}

TEST_F(EconomyTest, NoBoxOrBagIsWorthLessThanItsPrice) {
    for (const GachaEventData* event : GachaEventDataManager::Instance().GetDatabase()) {
        if (!event->WeightTable) continue;
        double worth = 0;
        // Adds up to the expected worth of one pull: a drop worth 80 with a chance of 0.25
        // contributes 20.
        for (const DropChance& drop : DropOdds::OfPull(*event->WeightTable))
            worth += drop.chance * GetWorth(drop.reward);
        EXPECT_GE(worth, event->Cost * event->Currency->HCValue) << event->ID;
    }
    for (const GrabBagData* bag : GrabBagDataManager::Instance().GetDatabase()) {
        if (!bag->Currency) continue;
        // The bag is counted at its fewest pulls, so further ones can only add to what the buyer
        // gets.
        EXPECT_GE(GetWorth(*bag), bag->Cost * bag->Currency->HCValue) << bag->ID;
    }
}

TEST_F(EconomyTest, AQuestOfTheStoryIsWorthWhatItsTasksCost) {
    // Counts the quests that were compared, since the test would also pass if the filter let none
    // through.
    int quests = 0;
    for (const QuestData* quest : QuestDataManager::Instance().GetDatabase()) {
        if (!quest->ArcID || quest->IsTask) continue;
        int cost = 0;
        for (const TaskData* task : quest->Tasks) cost += task->Cost;
        // The left side is in diamonds and the right a bare sum of task costs, so one unit of cost
        // is held equal to one diamond.
        EXPECT_GE(GetWorth(*quest->GuaranteedDrop), cost) << quest->ID;
        ++quests;
    }
    EXPECT_GT(quests, 0);
}

TEST_F(EconomyTest, RecipesAskForAsManyShardsAsTheWrestlersDo) {
    for (const PosterData* poster : PosterDataManager::Instance().GetDatabase()) {
        // FieldsAre matches members by position and needs one matcher for each. If the recipe
        // gains a member or their order changes, this line has to follow.
        EXPECT_THAT(RecipeDataManager::Instance().GetRecipeFromCurrency(poster->ConvertToShardId()),
                    testing::FieldsAre(poster->ID, poster->WrestlerToRecruit->UnlockShardCost));
    }
}

TEST_F(EconomyTest, EveryBoosterIsUnlockedByALevel) {
    const LevelDataManager& levels = LevelDataManager::Instance();
    for (const ConsumableData* consumable : ConsumableDataManager::Instance().GetDatabase()) {
        const std::string& id = consumable->ID;
        if (!id.starts_with("Consumable_PreMatch_") && !id.starts_with("Consumable_InMatch_")) continue;
        // The level must lie within the table: with 100 levels, an answer of 101 fails.
        EXPECT_LE(levels.GetLevelToUnlock(id), std::ssize(levels.GetDatabase())) << id;
    }
}

TEST_F(EconomyTest, WhatTheGameOffersByItselfExists) {
    const StoreDataManager& store = StoreDataManager::Instance();
    for (const std::string& id :
         {MiscParams::Upsell_HealthPack(), MiscParams::Upsell_SimTicket(), MiscParams::Upsell_PVPReplalyToken()})
        EXPECT_TRUE(store.ContainsKey(id)) << id;
    for (const char* id : {CurrencyIds::SoftCurrency, CurrencyIds::HealthPack, CurrencyIds::FactionToken,
                           CurrencyIds::FightCardGenericTicket, CurrencyIds::WrestlerInventorySlot}) {
        const StoreData* upsell = ItemParams::GetUpsellForCurrency(id, 1);
        // The null test comes first, so a missing offer fails the check instead of being read.
        EXPECT_TRUE(upsell && upsell->CurrencyConvertTo == id && upsell->GetFromAmount(upsell->CurrencyCountTo) > 0)
            << id;
    }
    // Of the list of upsell bags only the first is looked up, so that list must not be empty.
    for (const std::string& id :
         {MiscParams::GrabBagUpSell_Consumable(), MiscParams::GrabBagID_TP_Upsell()[0], MiscParams::NoTP_SellItem_ID()})
        EXPECT_TRUE(GrabBagDataManager::Instance().ContainsKey(id)) << id;
    for (const std::string& id :
         {MiscParams::DailyGachaCurrencyName(), MiscParams::LevelChestReward(), MiscParams::TutorialConsumable(),
          ItemParams::PVP_ReplayCost().CurrencyID, ItemParams::AdvertVideoReward().CurrencyID,
          ItemParams::LootOpenCost(1)->CurrencyID, ItemParams::LootOpenCost(2)->CurrencyID})
        EXPECT_TRUE(CurrencyDataManager::Instance().ContainsKey(id)) << id;
    EXPECT_TRUE(SpawnItemsDataManager::Instance().GetDefaultSpawnItems());
    EXPECT_TRUE(CurrencyDataManager::Instance().ContainsKey(StoreParams::Get().SeasonStoreRefreshCurrencyID));
    // Costs and counts come from two different parameter classes, so one list could change its
    // length without the other.
    EXPECT_EQ(ItemParams::BuyMoveCosts().size(), MiscParams::BuyMoveCounts().size());
}

}  // namespace
