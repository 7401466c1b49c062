#include "loot/rules/GrabBag.h"

#include <set>

#include "core/util/QelRandom.h"
#include "loot/rules/LootRolls.h"
#include "loot/tables/GrabBagData.h"
#include "support/ItemTables.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::FieldsAre;

class GrabBagTest : public testing::Test {
protected:
    static JsonObject Parse(std::string_view text) { return ParseJson(text)->as_object(); }

    ItemTables tables;
    const GrabBagPoolDataManager& pools = tables.Load<GrabBagPoolDataManager>(R"([
        {"ItemID": "SoftCurrency:500", "Coins": 10, "Rare": 0}, {"ItemID": "SoftCurrency:500", "Coins": 99},
        {"ItemID": "Poster_oma", "Rare": "1", "Coins": "lots"}, {"ItemID": "Chair", "Rare": 1000}])");
    const GrabBagDataManager& bags = tables.Load<GrabBagDataManager>(R"([
        {"BagID": "A", "BagCost": "HardCurrency:250", "BagStock": "3", "End": "2024-06-01 12:01:30", "ShowInStore": "TRUE",
         "PullCount_2": 2, "_PullCountWeight_2": 1, "PullCount_3": 3, "_PullCountWeight_3": 1,
         "BagPool_1": "Rare", "BagPool_2": "", "BagPool_4": "Coins", "BagPool_8": "Never"},
        {"BagID": "B", "BagCost": "Tape", "ShowInStore": "1", "PullCount_1": 2, "BagPool_1": "Coins", "BagTexture": "bag"}])");
};

TEST_F(GrabBagTest, ABagReadsItsPriceCountsAndPools) {
    const GrabBagData& a = *bags.GetData("A");
    const GrabBagData& b = *bags.GetGrabBagDataByCurrency("Tape");
    EXPECT_THAT(std::tuple(a.Cost, a.PullCountMin, a.PullCountMax, a.ShowInStore, a.BagTexture),
                FieldsAre(250, 2, 3, true, ""));
    EXPECT_THAT(std::tuple(b.Cost, b.PullCountMin, b.PullCountMax, b.ShowInStore, b.BagTexture),
                FieldsAre(1, 2, 2, false, "UI/GrabBags/bag"));
    EXPECT_THAT(a.BagPoolIDs, ElementsAre("Rare", "Coins"));
    EXPECT_THAT(pools.GetPoolDataListByWeightID("Coins"), ElementsAre(FieldsAre(pools.GetData(0), 10)));
}

TEST_F(GrabBagTest, ABagDrawsFromItsPoolsInTurnAndOnlyWhatBagsCanHold) {
    QelRandom::SetSeed(1);
    std::set<std::vector<std::string>> contents;
    for (int i = 0; i < 30; ++i) contents.insert(DescribeRewards(LootRolls::RollBag(*bags.GetData("A"))));
    EXPECT_THAT(contents, ElementsAre(ElementsAre("Poster_oma:1", "SoftCurrency:500"),
                                      ElementsAre("Poster_oma:1", "SoftCurrency:500", "SoftCurrency:500")));
    EXPECT_EQ(LootRolls::RollBag(*bags.GetData("B")).size(), 2u);
}

TEST_F(GrabBagTest, AnOfferChangesTheWindowOnlyWhereItHasDates) {
    GrabBag bag(GrabBagPurchasableData::FromJson(Parse(R"({"bag_id": "A", "remaining_stock": "3"})")));
    EXPECT_EQ(bag.Sale.GetTimeLeft(), 90);
    bag.RemoveStock(5);
    EXPECT_EQ(bag.Stock, 0);

    const GrabBagPurchasableData ended{.bagID = "A", .EndDate = tables.now - 10s};
    const GrabBag endedBag(GrabBagPurchasableData::FromJson(ended.ToJson()));
    EXPECT_EQ(endedBag.Data, bag.Data);
    EXPECT_FALSE(endedBag.Sale.IsOpen());
    EXPECT_EQ(endedBag.Sale.GetTimeLeft(), 0);
    EXPECT_TRUE(bag.Sale.IsOpen()) << "An offer changes neither the shared row nor another offer.";
    EXPECT_TRUE(bag.Data->Sale.IsOpen());
}

TEST_F(GrabBagTest, AnOpenedItemBecomesARewardWithItsConversion) {
    const JsonObject sent =
        Parse(R"({"bag_id": "A", "bag_index": 2, "item_id": "Skin:1", "amount": 1, "remaining_stock": 4,
        "is_token": true, "converted_to": "Tape", "converted_to_amount": 20, "poster_usage": 1, "balance": 6,
        "obtain_method": "AdReward"})");
    GrabBagOpenData item = GrabBagOpenData::FromJson(sent);
    EXPECT_EQ(item.ToJson(), sent);
    const RewardEntry reward = item.ToRewardEntry().value();
    EXPECT_THAT(DescribeRewards({reward, *reward.ConvertedToItem}), ElementsAre("Skin:1", "Tape:20"));
    EXPECT_EQ(reward.ItemRewarded.PosterUsage, PosterUsageType::Dupe);
    EXPECT_EQ(reward.ItemRewarded.Balance, 6);
    item.convertedToItemID = "Rope";
    EXPECT_FALSE(item.ToRewardEntry());
    EXPECT_EQ(GrabBagOpenData::FromJson(Parse(R"({"item_id": "Tape", "poster_usage": "odd"})")).itemID, "Tape");
    EXPECT_EQ(GrabBagOpenData::FromJson(Parse(R"({"obtain_method": "adreward"})")).obtainMethod,
              ObtainMethodType::Unknown);
}

TEST_F(GrabBagTest, AReplyIsGroupedByBag) {
    std::vector<GrabBagOpenData> items = {{"A", 0, "Tape", 1}, {"A", 1, "Tape", 2},   {"A", 0, "Rope", 3},
                                          {"B", 0, "Tape", 4}, {"A", 0, "Tape:5", 5}, {"A", 0, "Tape", 6}};
    items.back().obtainMethod = ObtainMethodType::LevelReward;
    std::vector<std::vector<std::string>> contents;
    for (const auto& bag : GrabBagReassembled::ReassembleBags(items))
        contents.push_back(DescribeRewards(bag.GetRewardList()));
    EXPECT_THAT(contents, ElementsAre(ElementsAre("Tape:1", "Tape:5"), ElementsAre("Tape:2"), ElementsAre("Tape:4"),
                                      ElementsAre("Tape:6")));
}

}  // namespace
