/*
 * Checks which tiles a loot machine lists for its possible rewards, and which pulls it offers for
 * the tokens in hand. The fixture loads small tables whose rows are out of order on purpose,
 * LoadEvent adds one event that draws from them, and Describe and ListOffers turn the results into
 * short texts to compare. A further test rolls the demo tables many times and matches every reward
 * against the listed tiles.
 */
#include "loot/rules/GachaDropTable.h"

#include "core/util/QelRandom.h"
#include "loot/rules/LootRolls.h"
#include "loot/rules/PullOffers.h"
#include "loot/tables/GachaEventData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "support/DemoTables.h"
#include "support/ItemTables.h"

namespace {

using GachaDropTable::View;
using testing::ElementsAre;

std::vector<std::string> Describe(const std::vector<GachaRewardTileData>& tiles) {
    std::vector<std::string> lines;
    for (const auto& [type, item, min, max] : tiles)
        lines.push_back(fmt::format("{} {} {}-{}", GetEnumName(type), item.GetItemID(), min, max));
    return lines;
}

/// The stars of each superstar stand at the end of his forms' ids.
class GachaDropTableTest : public testing::Test {
protected:
    GachaDropTableTest() {
        // Each table is loaded after those its ids refer to: wrestlers before posters, posters
        // before the pool, and the pool before the weights that name it.
        tables.Load<CurrencyDataManager>(R"([
            {"CurrencyID": "SoftCurrency"}, {"CurrencyID": "Shard", "CurrencyCategory": "CharacterShard"},
            {"CurrencyID": "BagA", "CurrencyCategory": "BagToken", "IconTexture": "bag"},
            {"CurrencyID": "BagB", "CurrencyCategory": "BagToken", "IconTexture": "bag"},
            {"CurrencyID": "Boots 10", "CurrencyName": "Boots 10", "CurrencyCategory": "Gear"},
            {"CurrencyID": "Boots 2", "CurrencyName": "Boots 2", "CurrencyCategory": "Gear"}])");
        tables.Load<WrestlerDataManager>(R"([
            {"ID": "CH_oma3", "e8": "SS_oma", "a0": "3"}, {"ID": "CH_oma5", "e8": "SS_oma", "a0": "5"},
            {"ID": "CH_yeti2", "e8": "SS_yeti", "a0": "2"}, {"ID": "CH_owl4", "e8": "SS_owl", "a0": "4"}])");
        tables.Load<PosterDataManager>(R"([
            {"PosterID": "Oma3", "WrestlerToUnlock": "CH_oma3"}, {"PosterID": "Oma5", "WrestlerToUnlock": "CH_oma5"},
            {"PosterID": "Yeti2", "WrestlerToUnlock": "CH_yeti2"}, {"PosterID": "Owl4", "WrestlerToUnlock": "CH_owl4"}])");
        tables.Load<GachaPoolDataManager>(
            R"([{"id": "Stars", "drops": [{"Poster": "Oma5", "weight": 1}, {"Poster": "Owl4", "weight": 3}]}])");
        // Oma5 and Owl4 are reached only through the pool Stars, while Oma3 stands in the box
        // itself, so one superstar's forms have to be brought together from both places.
        tables.Load<GachaWeightDataManager>(R"([
            {"ItemID": "SoftCurrency", "Amount": 250, "Box": 10}, {"ItemID": "SoftCurrency", "Amount": 100, "Box": 20},
            {"ItemID": "Oma3", "Amount": 1, "Box": 10}, {"ItemID": "Stars", "Amount": 1, "Box": 20},
            {"ItemID": "Yeti2", "Amount": 1, "Box": 5}, {"ItemID": "Boots 10", "Amount": 1, "Box": 5},
            {"ItemID": "Boots 2", "Amount": 1, "Box": 5}, {"ItemID": "Shard", "Amount": 5, "Box": 15},
            {"ItemID": "BagA", "Amount": 1, "Box": 5}, {"ItemID": "BagB", "Amount": 1, "Box": 5}])");
    }

    // The columns are pasted in behind WeightsTable and must therefore begin with a comma. The
    // reference points into the loaded table, so each test is done with one event before it loads
    // the next.
    const GachaEventData& LoadEvent(std::string columns) {
        return *tables.Load<GachaEventDataManager>(R"([{"ID": "A", "WeightsTable": "Box")" + columns + "}]").GetData(0);
    }

    ItemTables tables;
};

TEST_F(GachaDropTableTest, LikeRewardsShareATile) {
    const GachaEventData& event = LoadEvent(R"(, "FeaturedItem_IDs": "Shard;Yeti2,TITLE")");
    // Yeti2 leads with only two stars because he is featured. Oma3 and Oma5 share a tile from 3 to
    // 5, the two amounts of SoftCurrency one from 100 to 250, and the two bags with the same icon
    // one from 1 to 2. Boots 2 comes before Boots 10, so numbers in names are compared as numbers,
    // not letter by letter.
    EXPECT_THAT(
        Describe(GachaDropTable::List(event, View::Embedded)),
        ElementsAre("Wrestler Yeti2 2-2", "Wrestler Oma3 3-5", "Wrestler Owl4 4-4", "Shard Shard 5-5",
                    "GrabBag BagA 1-2", "SoftCurrency SoftCurrency 100-250", "Gear Boots 2 1-1", "Gear Boots 10 1-1"));
    // The popup leaves out the shard, although it is featured, and the gear.
    EXPECT_THAT(Describe(GachaDropTable::List(event, View::Popup)),
                ElementsAre("Wrestler Yeti2 2-2", "Wrestler Oma3 3-5", "Wrestler Owl4 4-4", "GrabBag BagA 1-2",
                            "SoftCurrency SoftCurrency 100-250"));
    // The range spans all superstars: 2 comes from Yeti2 and 5 from Oma5, which is in the pool.
    EXPECT_EQ(GachaDropTable::GetStarRange(event)->min, 2);
    EXPECT_EQ(GachaDropTable::GetStarRange(event)->max, 5);
}

/// Whether the tile stands for this reward too.
bool Covers(const GachaRewardTileData& tile, const InventoryItem& item) {
    const InventoryItem& first = tile.itemRewarded;
    // Two posters match if they belong to the same superstar, whatever their stars, and one weapon
    // stands for all weapons. Everything else needs the same id.
    if (first.Poster && item.Poster)
        return first.Poster->WrestlerToRecruit->SSGroupID == item.Poster->WrestlerToRecruit->SSGroupID;
    return (first.Weapon && item.Weapon) || first.GetItemID() == item.GetItemID();
}

TEST(GachaDropTableDemoTest, ListsWhateverIsRolled) {
    const DemoTables tables;
    QelRandom::SetSeed(1);
    const GachaEventData& event = *GachaEventDataManager::Instance().GetData("PremiumGacha");
    const std::vector<GachaRewardTileData> tiles = GachaDropTable::List(event, View::Embedded);
    for (const RewardEntry& reward : LootRolls::RollGacha(event, 10'000, 0)) {
        const auto coversIt = [&](const GachaRewardTileData& tile) { return Covers(tile, reward.ItemRewarded); };
        // Exactly one tile must match: none would mean that a reward was kept from the player, two
        // that like rewards were not merged.
        EXPECT_EQ(std::ranges::count_if(tiles, coversIt), 1) << reward.GetItemID();
    }
}

/// Each offer as "pulls for price", with a "!" for a claim.
std::string ListOffers(const GachaEventData& event, int held) {
    std::string text;
    // A claim is written with the word tokens, so the currency's id appears only for offers that
    // are sold.
    for (const PullOffer& offer : PullOffer::List(event, held))
        text += fmt::format("{}{} for {} {}", text.empty() ? "" : ", ", offer.pulls, offer.price.amount,
                            offer.isClaim ? "tokens" : offer.price.currency->ID);
    return text;
}

TEST_F(GachaDropTableTest, APlateClaimsWhatTheTokensInHandPayForAndTheOthersSellPacks) {
    tables.Load<CurrencyDataManager>(R"([
        {"CurrencyID": "HardCurrency"}, {"CurrencyID": "Plain"},
        {"CurrencyID": "Token", "AlternateCurrency": "HardCurrency", "AlternateCurrencyCost": 15}])");
    const GachaEventData& event = LoadEvent(R"(, "Currency": "Token", "Cost": 2, "GachaPullOption_1": 1,
        "GachaPullOption_3": 10, "GachaPullOption_3_Discount": 0.15)");
    // A pull costs 2 tokens of 15 HardCurrency each, so 30. Ten pulls would be 300, and the
    // discount of 0.15 makes them 255. One token does not pay for a pull, so the first plate sells
    // too.
    EXPECT_EQ(ListOffers(event, 1), "1 for 30 HardCurrency, 10 for 255 HardCurrency");
    // 85 tokens would pay for 42 pulls, but the claim takes 40 for 80 tokens. The second plate
    // stays as it was.
    EXPECT_EQ(ListOffers(event, 85), "40 for 80 tokens, 10 for 255 HardCurrency");
    // Without a first option there is still a plate for a single pull, and 2 tokens are just
    // enough to claim it. Five pulls cost 5 times 30, with no discount.
    const GachaEventData& withoutFirst = LoadEvent(R"(, "Currency": "Token", "Cost": 2, "GachaPullOption_2": 5)");
    EXPECT_EQ(ListOffers(withoutFirst, 2), "1 for 2 tokens, 5 for 150 HardCurrency");

    // Plain has no alternate currency, so nothing can be sold and the claim is the only offer,
    // even with no token in hand.
    const GachaEventData& tokensOnly = LoadEvent(R"(, "Currency": "Plain", "Cost": 1, "GachaPullOption_1": 1)");
    EXPECT_EQ(ListOffers(tokensOnly, 3), "3 for 3 tokens");
    EXPECT_EQ(ListOffers(tokensOnly, 0), "0 for 1 tokens") << "It waits for a token.";
}

}  // namespace
