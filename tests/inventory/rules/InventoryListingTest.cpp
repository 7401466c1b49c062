/*
 * Checks which currencies the inventory shows in each category, and in what order once sorted. A
 * listing is made from the currency table together with the player's amounts, the bags his tokens
 * can open and whether he is in a faction. Tests change those three fields and then call List or
 * SortLoot, which build a new listing each time. Unsorted entries stand in the order of the
 * table's rows, not in that of the amounts.
 */
#include "inventory/rules/InventoryListing.h"

#include "loot/tables/GrabBagData.h"
#include "profile/tables/CurrencyData.h"
#include "support/ItemTables.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum InventoryType;

class InventoryListingTest : public testing::Test {
protected:
    std::vector<std::string> List(InventoryType type) const {
        return Describe(InventoryListing::List(type, {amounts, tokenBags, isInFaction}));
    }

    std::vector<std::string> SortLoot(InventorySort sort, bool isAscending) const {
        std::vector<InventoryEntry> entries = InventoryListing::List(Loot, {amounts, tokenBags, isInFaction});
        InventoryListing::Sort(entries, sort, isAscending);
        return Describe(entries);
    }

    // Adds " opens" to an entry that carries a bag, so the text comparisons also show whether a
    // token was matched with its bag.
    static std::vector<std::string> Describe(const std::vector<InventoryEntry>& entries) {
        std::vector<std::string> texts;
        for (const InventoryEntry& entry : entries)
            texts.push_back(fmt::format("{}:{}{}", entry.currency->ID, entry.amount, entry.bag ? " opens" : ""));
        return texts;
    }

    // Must stay above currencies, whose initializer already loads through it.
    ItemTables tables;
    const CurrencyDataManager& currencies = tables.Load<CurrencyDataManager>(R"([
        {"CurrencyID": "HealthPack", "CurrencyName": "Hearts", "CurrencyCategory": "HealthPack"},
        {"CurrencyID": "FightCardGenericTicket", "CurrencyCategory": "FightCardToken"},
        {"CurrencyID": "SkinShardToken", "CurrencyName": "Thread", "CurrencyCategory": "SkinShardToken"},
        {"CurrencyID": "FactionToken", "CurrencyCategory": "Faction"},
        {"CurrencyID": "Coins", "CurrencyName": "Coins"},
        {"CurrencyID": "Keys", "CurrencyName": "Ärger"},
        {"CurrencyID": "Secret", "Hidden": true},
        {"CurrencyID": "Token", "CurrencyName": "Token", "CurrencyCategory": "BagToken"},
        {"CurrencyID": "Shard", "CurrencyCategory": "CharacterShard"},
        {"CurrencyID": "Banana", "CurrencyCategory": "CharacterXPCurrency"},
        {"CurrencyID": "Gear", "CurrencyCategory": "Gear"}])");
    InventoryListing::Amounts amounts;
    std::map<std::string, std::vector<GrabBag>, std::less<>> tokenBags;
    bool isInFaction = false;
};

// Health packs and skin shards are listed even at 0. The faction token also shows at 0, but only
// for a member, and the ticket shows once the player has one.
TEST_F(InventoryListingTest, AFreshPlayerSeesWhatGrowsBackAndWhatHeCanSewWith) {
    EXPECT_THAT(List(Loot), ElementsAre("HealthPack:0", "SkinShardToken:0"));
    isInFaction = true;
    amounts["FightCardGenericTicket"] = 1;
    EXPECT_THAT(List(Loot),
                ElementsAre("HealthPack:0", "FightCardGenericTicket:1", "SkinShardToken:0", "FactionToken:0"));
    EXPECT_THAT(List(Shards), IsEmpty());
}

// Keys is left out for its amount of 0, Lost for having no row in the table, Secret for being
// hidden, and Token until a bag is known for it. Gear appears in none of the three categories.
TEST_F(InventoryListingTest, EachCategoryListsItsOwnAndATokenNeedsItsBag) {
    amounts = {{"Banana", 2}, {"Coins", 5},  {"Gear", 1},  {"Keys", 0},
               {"Lost", 9},   {"Secret", 3}, {"Shard", 4}, {"Token", 6}};
    EXPECT_THAT(List(Loot), ElementsAre("HealthPack:0", "SkinShardToken:0", "Coins:5"));
    EXPECT_THAT(List(Shards), ElementsAre("Shard:4"));
    EXPECT_THAT(List(Firmware), ElementsAre("Banana:2"));
    tokenBags["Token"] = {GrabBag("Bag", nullptr, 6)};
    EXPECT_THAT(List(Loot), ElementsAre("HealthPack:0", "SkinShardToken:0", "Coins:5", "Token:6 opens"));
}

// Names decide, not ids: HealthPack is called Hearts and Keys is called Ärger. Among equal amounts
// the order is Hearts, Coins, Ärger in both directions, so an ascending list is not simply the
// descending one turned round. Ä has to sort with A; compared byte by byte it would come after
// every plain letter.
TEST_F(InventoryListingTest, EqualAmountsStandInReverseDictionaryOrderInBothDirections) {
    amounts = {{"Coins", 7}, {"HealthPack", 7}, {"Keys", 7}, {"SkinShardToken", 1}};
    using enum InventorySort;
    EXPECT_THAT(SortLoot(Amount, false), ElementsAre("HealthPack:7", "Coins:7", "Keys:7", "SkinShardToken:1"));
    EXPECT_THAT(SortLoot(Amount, true), ElementsAre("SkinShardToken:1", "HealthPack:7", "Coins:7", "Keys:7"));
    EXPECT_THAT(SortLoot(Alphabetical, true), ElementsAre("Keys:7", "Coins:7", "HealthPack:7", "SkinShardToken:1"));
}

}  // namespace
