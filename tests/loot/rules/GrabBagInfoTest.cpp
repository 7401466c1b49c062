#include "loot/rules/GrabBagInfo.h"

#include "support/ItemTables.h"

namespace {

using testing::ElementsAre;

class GrabBagInfoTest : public testing::Test {
protected:
    GrabBagInfoTest() {
        tables.Load<GrabBagPoolDataManager>(R"([
            {"ItemID": "Poster_oma", "First": 1}, {"ItemID": "Twin", "First": 1}, {"ItemID": "SoftCurrency:500", "First": 1},
            {"ItemID": "Chair", "First": 1}, {"ItemID": "Skin", "Second": 1}, {"ItemID": "Tape:3", "Second": 2},
            {"ItemID": "SoftCurrency:1500", "Second": 1}, {"ItemID": "Tape:1", "Second": 1}, {"ItemID": "Shard", "Second": 1}])");
        tables.Load<GrabBagDataManager>(
            R"([{"BagID": "Bag", "BagPool_1": "First", "BagPool_2": "Unknown", "BagPool_3": "Second"}])");
        tables.Load<GrabBagMysteryDataManager>(R"([
            {"ID": "PosterWrestler", "Title": "A poster", "TextureName": "poster"},
            {"ID": "CurrencySoft", "Title": "Not shown", "TextureName": "coins"}])");
    }

    /// Each group as "picture: from the least to the most".
    static std::vector<std::string> Describe(int limitedPools) {
        std::vector<std::string> texts;
        const GrabBagData& bag = *GrabBagDataManager::Instance().GetData("Bag");
        for (const auto& group : GrabBagInfo::GeneratePool(bag, limitedPools))
            texts.push_back(
                fmt::format("{}: {}-{}", group.GetPicture(), group.items.front().val, group.items.back().val));
        return texts;
    }

    ItemTables tables;
};

TEST_F(GrabBagInfoTest, CoinsAndPostersOfAClassShareAGroupAndOthersStandAlone) {
    const std::string poster = "UI/GrabBagMysterySprites/poster: 3-3";
    const std::string coins = "UI/GrabBagMysterySprites/coins: ";
    EXPECT_THAT(Describe(1), ElementsAre(poster, coins + "500-500"));
    EXPECT_THAT(Describe(-1), ElementsAre(poster, coins + "500-1500", "icons/roster: 1-1", ": 1-3", ": 1-1"));
    EXPECT_EQ(Describe(9), Describe(-1));
}

}  // namespace
