/*
 * Checks how a chest's contents, title and box are worked out from a server list, from an opened
 * bag or from the rewards alone. Each path is compared through DescribeRewards or through the
 * chosen look. The tables hold just a few currencies and two bags, so any other id counts as
 * unknown.
 */
#include "inventory/rules/ChestPlan.h"
#include "loot/tables/GrabBagData.h"
#include "profile/tables/CurrencyData.h"
#include "support/ItemTables.h"

namespace {

using testing::ElementsAre;

class ChestPlanTest : public testing::Test {
protected:
    ChestPlanTest() {
        tables.Load<CurrencyDataManager>(R"([
            {"CurrencyID": "SoftCurrency", "CurrencyName": "Coins"}, {"CurrencyID": "Shard"},
            {"CurrencyID": "GoldToken", "CurrencyName": "Gold"}, {"CurrencyID": "HeartToken", "CurrencyName": "Heart Chest"},
            {"CurrencyID": "CommonToken", "CurrencyName": "Common Chest", "CurrencyCategory": "BagToken"},
            {"CurrencyID": "SteelToken", "CurrencyName": "Stahltruhe", "CurrencyCategory": "BagToken"}])");
        tables.Load<GrabBagDataManager>(R"([
            {"BagID": "Consumables_Chest_Common", "DisplayName": "Wooden chest", "BagCost": "CommonToken:1"},
            {"BagID": "Consumables_Chest_Rare", "DisplayName": "Steel chest", "BagCost": "SteelToken:1"}])");
    }

    ItemTables tables;
};

// The leading number is no reward. A missing amount becomes 1 and an unreadable one 0, while empty
// texts, unknown ids and entries that are not text are dropped.
TEST_F(ChestPlanTest, AListFromTheServerBeginsWithANumberAndMayNameUnknownItems) {
    const auto parse = [](std::string_view text) {
        return DescribeRewards(ChestPlan::ParseServerList(ParseJsonOrThrow(text).as_array()));
    };
    EXPECT_THAT(parse(R"([0, "SoftCurrency:10", "Shard", "", "Nothing:3", "SoftCurrency:many", 7, "Pool:1"])"),
                ElementsAre("SoftCurrency:10", "Shard:1", "SoftCurrency:0"));
    EXPECT_THAT(parse("[0]"), ElementsAre());
    EXPECT_THAT(parse("[]"), ElementsAre());
}

// The id's own ":50" and the amount field are not multiplied: the result is 50. A bag without a
// table row still gets a box, the common one.
TEST_F(ChestPlanTest, ABagBringsItsNameItsBoxAndItsKnownItems) {
    const ChestPlan steel = ChestPlan::ForBag(
        {.bagID = "Consumables_Chest_Rare",
         .grabBagOpenDataList = {{.itemID = "SoftCurrency:50", .amount = 50}, {.itemID = "Nothing", .amount = 1}}});
    EXPECT_EQ(steel.look, ChestLook::Rare);
    EXPECT_EQ(steel.title, "Steel chest");
    EXPECT_THAT(DescribeRewards(steel.rewards), ElementsAre("SoftCurrency:50"));
    EXPECT_EQ(ChestPlan::ForBag({.bagID = "Unheard-of"}).look, ChestLook::Common);
}

// SteelToken bears a German name here and must still give the rare box, so the look cannot hang on
// the displayed name. HeartToken wins over steel and gold wherever it stands in the list, and an
// empty list gives the common box.
TEST_F(ChestPlanTest, TheMostPreciousRewardChoosesTheBoxInAnyLanguage) {
    for (const auto& [ids, look] : std::initializer_list<std::pair<std::vector<std::string>, ChestLook>>{
             {{"GoldToken", "HeartToken", "SteelToken"}, ChestLook::Valentine},
             {{"SoftCurrency", "SteelToken"}, ChestLook::Rare},
             {{"CommonToken"}, ChestLook::Common},
             {{}, ChestLook::Common}}) {
        std::vector<RewardEntry> rewards;
        for (const std::string& id : ids) rewards.emplace_back(id, 1);
        EXPECT_EQ(ChestPlan::GetChestArtType(rewards), look) << testing::PrintToString(ids);
    }
}

}  // namespace
