#include "core/params/MiscParams.h"
#include "loot/tables/GrabBagData.h"
#include "store/rules/SeasonClock.h"
#include "store/tables/CashContractData.h"
#include "store/tables/ItemParams.h"
#include "store/tables/StoreData.h"
#include "store/tables/StoreParams.h"
#include "support/ItemTables.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;
using testing::FieldsAre;

class StoreTablesTest : public testing::Test {
protected:
    void Tune(const JsonObject& values) {
        JsonArray rows;
        for (const auto& [key, value] : values) rows.push_back(JsonObject{{"Parameter", key}, {"Value", value}});
        tables.Load<MiscParams>(WriteJson(rows));
    }

    ItemTables tables;
};

TEST_F(StoreTablesTest, ConversionsCountInWholeNumbers) {
    const auto& store = tables.Load<StoreDataManager>(R"([
        {"PackageID": "tape", "CurrencyCountFrom": 21, "CurrencyCountTo": 5, "Convert_Currency_From": "HardCurrency"},
        {"PackageID": "cash", "Convert_Currency_From": "USD", "Convert_Currency_To": "HardCurrency"}])");
    const StoreData& tape = *store.GetData("tape");
    EXPECT_EQ(tape.GetFromAmount(15), 63);
    EXPECT_EQ(tape.GetToAmount(41), 9);
    EXPECT_EQ(tape.GetFromAmount(2000000000), 2147483647);
    EXPECT_EQ(tape.GetToAmountInSmallestMultiple(10), 10);
    EXPECT_EQ(tape.GetToAmountInSmallestMultiple(11), 15);

    const StoreData& cash = *store.GetData("cash");
    EXPECT_THAT((std::array{cash.GetToAmount(3), cash.GetFromAmount(3), cash.GetToAmountInSmallestMultiple(3)}),
                testing::Each(0));
    EXPECT_EQ(cash.GetCostCurrencyQuantity(), 99);
    EXPECT_EQ(cash.GetCurrencyName(), "Diamonds");
    EXPECT_FALSE(cash.CurrencyConvertFromReward);
}

TEST_F(StoreTablesTest, ASaleHidesThePackageThatItReplacesWhileItRuns) {
    const auto& store = tables.Load<StoreDataManager>(R"([
        {"PackageID": "unlisted", "ProductID_Google": "p"},
        {"PackageID": "before", "ShowInCurrencyStore": true, "ProductID_Google": "p"},
        {"PackageID": "sale1", "ShowInCurrencyStore": true, "ReplacePackageID": "before", "HideReplacedPackage": true,
         "StartDate": "2020-01-01", "Duration": 3},
        {"PackageID": "sale2", "ShowInCurrencyStore": true, "ReplacePackageID": "after", "HideReplacedPackage": true,
         "StartDate": "2020-01-02"},
        {"PackageID": "after", "ShowInCurrencyStore": true},
        {"PackageID": "beside", "ShowInCurrencyStore": true, "ReplacePackageID": "before", "Priority": 9}])");
    const auto shownAt = [&](const char* time) {
        std::vector<std::string> ids;
        for (const StoreData* package : store.GetActiveDataForCurrencyStore(*QZUtils::TryParseDateTime(time)))
            ids.push_back(package->ID);
        return ids;
    };
    EXPECT_THAT(shownAt("2019-12-31 23:59"), ElementsAre("beside", "before", "after"));
    EXPECT_THAT(shownAt("2020-01-01 00:00"), ElementsAre("beside", "sale1", "after"));
    EXPECT_THAT(shownAt("2020-01-04 00:00"), ElementsAre("beside", "before", "sale2"));
    EXPECT_EQ(store.GetDataByProductID("p", false)->ID, "unlisted");
    EXPECT_EQ(store.GetDataByProductID("p", true)->ID, "before");
}

TEST_F(StoreTablesTest, AContractsStepWithAnUnknownBagHandsOverAnotherOne) {
    const LogCapture log;
    const auto& bags = tables.Load<GrabBagDataManager>(R"([{"BagID": "Bag", "BagCost": "Tape:1"}])");
    const auto& contracts = tables.Load<CashContractDataManager>(
        R"([{"ContractID": "Week", "Rewards": ["Taep:1, SoftCurrency:5", "Tape:1", "Taep:1"]},
            {"ContractID": "Odd", "Rewards": ["Taep:1"]}])");
    for (const auto& step : contracts.GetData("Week")->RewardsSchedule)
        EXPECT_EQ(step.BaseBagData, bags.GetData("Bag"));
    EXPECT_FALSE(contracts.GetData("Odd")->RewardsSchedule.at(0).BaseBagData);
    EXPECT_EQ(log.errors.size(), 3u);
}

TEST_F(StoreTablesTest, SeasonStoreDefaultsApplyOnlyToAFileWithRows) {
    tables.Load<StoreParams>(R"([{"Parameter": "SeasonStoreRefreshPrice", "Value": "Tape:7"}])");
    EXPECT_THAT(StoreParams::Get(), FieldsAre(20, 24, 2, "Tape", 7, false));
    tables.Load<StoreParams>("[]");
    EXPECT_THAT(StoreParams::Get(), FieldsAre(0, 0, 0, "", 0, false));
    const LogCapture log;
    tables.Load<StoreParams>(R"([{"Parameter": "SeasonStoreRefreshPrice", "Value": "Tape"}])");
    EXPECT_THAT(StoreParams::Get(), FieldsAre(20, 24, 2, "SoftCurrency", 100, false));
    EXPECT_EQ(log.errors.size(), 1u);
    const int64_t now = QZUtils::EpochTime();
    EXPECT_EQ(SeasonClock::GetLatestChange(now - 49 * 3600), now - 3600);
}

TEST_F(StoreTablesTest, ExtraMovesGetDearerAndBringMore) {
    EXPECT_FALSE(ItemParams::GetBuyMoveCost(0).cost);
    Tune({{"BuyMoveCost1", "Tape:10"},
          {"BuyMoveCount1", "0"},
          {"BuyMoveCost2", "Tape:20"},
          {"BuyMoveCount2", "2"},
          {"BuyMoveCost3", "Tape:30"},
          {"BuyMoveCount3", "5"},
          {"BuyMoveAdditionalBonus2", "Rocket:2, Bomb, Chair"},
          {"BuyMoveAdditionalBonus4", "Magnet,Rocket"}});
    const std::tuple<int, int, const char*> cases[] = {
        {-1, 10, ""},
        {0, 10, ""},
        {1, 10, "Power_ClearVertical:2,Power_ClearArea:1"},
        {2, 20, "Power_ClearVertical:2,Power_ClearArea:1"},
        {12, 30, "Power_ClearVertical:3,Power_ClearArea:1,Power_ClearColor:1"}};
    for (const auto& [purchases, price, bonus] : cases) {
        const ItemParams::BuyMoveOffer offer = ItemParams::GetBuyMoveCost(purchases);
        EXPECT_EQ(offer.cost.value().Amount, price) << purchases;
        EXPECT_EQ(offer.bonusItems.ToString(), bonus) << purchases;
    }
    EXPECT_EQ(ItemParams::HighestBuyMoveDropItemFound(), 4);
}

TEST_F(StoreTablesTest, OnlyTheLaterStarRewardsHaveAPrice) {
    Tune({{"Loot2OpenCost", "Tape:3"}});
    EXPECT_FALSE(ItemParams::LootOpenCost(0));
    EXPECT_EQ(ItemParams::LootOpenCost(1)->Data, "Tape:3");
    EXPECT_EQ(ItemParams::LootOpenCost(2)->Data, "HardCurrency:100");
}

TEST_F(StoreTablesTest, AnUpsellIsTheNamedPackageOrElseTheSmallestThatIsEnough) {
    Tune({{"Upsell_Shard", "named"}, {"Upsell_Twin", "missing"}});
    tables.Load<StoreDataManager>(R"([
        {"PackageID": "named"}, {"PackageID": "HC_to_Shard"}, {"PackageID": "HC_to_Twin"},
        {"PackageID": "HC_to_Tape"}, {"PackageID": "Conversion_SC_to_Tape"},
        {"PackageID": "large", "Convert_Currency_To": "SoftCurrency", "CurrencyCountTo": 900},
        {"PackageID": "small", "Convert_Currency_To": "SoftCurrency", "CurrencyCountTo": 100}])");
    const std::tuple<const char*, int, const char*> cases[] = {{"Shard", 1, "named"},
                                                               {"Twin", 1, ""},
                                                               {"Tape", 1, "Conversion_SC_to_Tape"},
                                                               {"SoftCurrency", 100, "small"},
                                                               {"SoftCurrency", 101, "large"},
                                                               {"HardCurrency", 1, ""}};
    for (const auto& [currency, amount, expected] : cases) {
        const StoreData* package = ItemParams::GetUpsellForCurrency(currency, amount);
        EXPECT_EQ(package ? package->ID : "", expected) << currency;
    }
    Tune({{"Upsell_PvpReplayTicket", "large"}});
    EXPECT_EQ(ItemParams::GetUpsellForCurrency("SoftCurrency", 1)->ID, "large");
}

}  // namespace
