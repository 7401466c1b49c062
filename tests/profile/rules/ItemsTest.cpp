#include "core/text/CurrentTexts.h"
#include "core/text/LocalizationData.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "support/ItemTables.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;
using testing::FieldsAre;
using testing::HasSubstr;

class ItemsTest : public testing::Test {
protected:
    ItemTables tables;
    DummyData row;
};

TEST_F(ItemsTest, ACurrencyReadsItsLooselyWrittenColumns) {
    const LogCapture log;
    const auto& currencies = tables.Load<CurrencyDataManager>(R"([
        {"CurrencyID": "A", "Hidden": "Yes", "CurrencyCategory": "BagToken", "AlternateCurrency": "B", "Description": 5},
        {"CurrencyID": "B", "Hidden": 0, "CurrencyCategory": "bagtoken", "AlternateCurrency": "A"},
        {"CurrencyID": "C", "Hidden": true}])");
    const CurrencyData& a = *currencies.GetData("A");
    const CurrencyData& b = *currencies.GetData("B");
    EXPECT_THAT((std::array{a.isHidden, b.isHidden, currencies.GetData("C")->isHidden}),
                ElementsAre(true, false, true));
    EXPECT_EQ(a.CurrencyCategory, CurrencyCategoryEnum::BagToken);
    EXPECT_EQ(b.CurrencyCategory, CurrencyCategoryEnum::NormalCurrency);
    EXPECT_EQ(a.Description, "5");
    EXPECT_EQ(b.AlternateCurrency, &a);
    EXPECT_EQ(a.AlternateCurrency, nullptr);
    EXPECT_THAT(log.errors, ElementsAre(R"(db_Currency.json, row "A": unknown id "B")"));
}

TEST_F(ItemsTest, OneUnitHasASingularNameWhichFallsBackToThePlural) {
    tables.Load<LocalizationDataManager>(R"([{"ID": "EN_Main",
        "XMLString": "<entries><entry name=\"!!CURRENCY_SOFTCURRENCY_SINGULAR\">Coin</entry></entries>"}])");
    EXPECT_EQ(InventoryItem("SoftCurrency").GetItemName(1), "Coin");
    EXPECT_EQ(InventoryItem("SoftCurrency").GetItemName(2), "Coins");
    EXPECT_EQ(InventoryItem("HardCurrency").GetItemName(1), "Diamonds");
    LocalizationDataManager::Instance().Unload();
    CurrentTexts::Load(LanguageCode::EN);
}

TEST_F(ItemsTest, AnItemStringNamesACurrencyAndAnAmount) {
    const struct {
        const char* text;
        const char* id;
        int amount;
        bool isAdditional = false;
        size_t reports = 0;
    } cases[] = {
        {" Tape : 50 :9", "Tape", 50}, {"-5", "SoftCurrency", -5},          {"Tape", "Tape", 1},
        {"Tape:many", "Tape", 1},      {"Rope:many", "Invalid", 0},         {" ", "Invalid", 0},
        {"CH_oma", "CH_oma", 1, true}, {"CH_oma:2", "CH_oma", 2, false, 1}, {"Rope", "Rope", 1, false, 1},
    };
    constexpr std::string_view prefixes[] = {"CH_"};
    for (const auto& expected : cases) {
        const LogCapture log;
        const ItemDataStrings item(row, expected.text, prefixes);
        EXPECT_THAT(std::tuple(item.CurrencyID, item.CurrencyAmount, item.isAdditionalType, log.errors.size()),
                    FieldsAre(expected.id, expected.amount, expected.isAdditional, expected.reports))
            << expected.text;
    }
    EXPECT_THAT(ItemDataStrings::Parse(row, "Tape:2, ,Rope:many, 7"),
                ElementsAre(testing::Field(&ItemDataStrings::CurrencyID, "Tape"),
                            testing::Field(&ItemDataStrings::CurrencyAmount, 7)));
}

TEST_F(ItemsTest, AnyRecipeWhoseInputsAreHeldCrafts) {
    const auto& recipes = tables.Load<RecipeDataManager>(R"([
        {"ID": "fromCoins", "out": "Tape:1", "in": "100, Shard:2"}, {"ID": "fromDiamonds", "out": "Tape", "in": "HardCurrency:5"},
        {"ID": "free", "out": "Twin"}])");
    const auto holding = [](std::map<std::string_view, int> amounts) {
        return [amounts](std::string_view id) mutable { return amounts[id]; };
    };
    EXPECT_EQ(recipes.GetRecipe("Tape")->ID, "fromCoins");
    EXPECT_FALSE(recipes.CanCraftNow("Tape", holding({{"SoftCurrency", 100}, {"Shard", 1}, {"HardCurrency", 4}})));
    EXPECT_TRUE(recipes.CanCraftNow("Tape", holding({{"SoftCurrency", 100}, {"Shard", 2}})));
    EXPECT_TRUE(recipes.CanCraftNow("Tape", holding({{"HardCurrency", 5}})));
    EXPECT_TRUE(recipes.CanCraftNow("Twin", holding({})));
    EXPECT_FALSE(recipes.CanCraftNow("Shard", holding({})));
    EXPECT_FALSE(tables.Load<RecipeDataManager>("[]").CanCraft("Tape"));
}

TEST_F(ItemsTest, TheFirstRecipeOfShardsAloneSaysWhomTheyUnlock) {
    const auto& recipes = tables.Load<RecipeDataManager>(R"([
        {"out": "CH_oma", "in": "Shard:10, 500"}, {"out": "Tape", "in": "Shard:20"}, {"out": "CH_oma", "in": "Tape:30"},
        {"out": "CH_yeti", "in": "Shard:40"}, {"out": "Poster_oma", "in": "Shard:50"}])");
    EXPECT_THAT(recipes.GetRecipeFromCurrency("Shard"), FieldsAre("CH_yeti", 40));
    EXPECT_THAT(recipes.GetRecipeFromCurrency("Tape"), FieldsAre("", 0));
}

TEST_F(ItemsTest, AnIdResolvesToTheFirstTableThatHasIt) {
    using enum InventoryItemType;
    const std::tuple<const char*, InventoryItemType, InventoryItemType> cases[] = {
        {"Twin", Poster, Poster},     {"Tape", Currency, Currency}, {"Skin", Skin, Skin},  {"Chair", Weapon, Weapon},
        {"Snack", Boost, Consumable}, {"Broom", Empty, Consumable}, {"Rope", Empty, Empty}};
    for (const auto& [id, asItem, asReward] : cases) {
        EXPECT_EQ(InventoryItem(id).ItemType, asItem) << id;
        EXPECT_EQ(InventoryItem(id).GetItemID(), asItem == Empty ? "" : id);
        EXPECT_EQ(InventoryItem::FromRewardId(id).ItemType, asReward) << id;
    }
    const LogCapture log;
    tables.Load<ConsumableDataManager>(R"([{"ID": "Broom", "CurrencyID": "Tape", "AbilityID": "Sweep"}])");
    EXPECT_TRUE(InventoryItem::FromRewardId("Broom").IsEmpty()) << "Nobody knows what it does.";
}

TEST_F(ItemsTest, EachKindOfItemPresentsItself) {
    const auto present = [](const char* id) {
        const InventoryItem item(id);
        return std::tuple(item.GetItemName(), item.GetItemDescription(), item.Rarity);
    };
    EXPECT_THAT(present("Poster_oma"), FieldsAre("Oma", "The Avalanche", 3));
    EXPECT_THAT(present("Twin"), FieldsAre("", "Poster", 1));
    EXPECT_THAT(present("SoftCurrency"), FieldsAre("Coins", "", -1));
    EXPECT_THAT(present("Skin"), FieldsAre("Gala dress", "", 0));
    EXPECT_THAT(present("Chair"), FieldsAre("Folding chair", "Folds.", 0));
    EXPECT_TRUE(InventoryItem("Twin").Equals(InventoryItem("Twin")));
    EXPECT_FALSE(InventoryItem("Tape").Equals(InventoryItem("Tape")));
}

TEST_F(ItemsTest, ARewardIsReadFromItsText) {
    const std::pair<const char*, int> cases[] = {{"Tape:5", 5}, {"Tape", 1}, {"Tape:x", 0}, {"Tape: 5:9", 5}};
    for (const auto& [text, amount] : cases) {
        const RewardEntry reward(text);
        EXPECT_THAT(std::tuple(reward.GetItemID(), reward.GetItemCount(), reward.rewardAsString),
                    FieldsAre("Tape", amount, text));
    }
    const RewardEntry dressedUp("HardCurrency:5", {.name = "Loot", .count = 0});
    EXPECT_THAT(std::tuple(dressedUp.GetItemName(), dressedUp.DisplayName(), dressedUp.GetItemCount()),
                FieldsAre("Loot", "Diamonds", 0));
    EXPECT_FALSE(RewardEntry("Pool:2").HasItem());
}

TEST_F(ItemsTest, AnUnknownRewardThrowsIsSkippedOrIsReported) {
    EXPECT_THAT([] { RewardEntry(" Tape:1"); },
                testing::ThrowsMessage<std::invalid_argument>("Invalid ItemId [ Tape]"));
    EXPECT_FALSE(RewardEntry::TryMake("Rope", 1));
    EXPECT_FALSE(CreateRewardEntry(row, ""));
    const LogCapture log;
    EXPECT_FALSE(CreateRewardEntry(row, "Rope:2"));
    EXPECT_EQ(CreateRewardEntry(row, "Tape", 2, 30)->Weight, 30);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("\"Rope\"")));
}

}  // namespace
