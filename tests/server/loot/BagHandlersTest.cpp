/*
 * Buys and opens grab bags through the server's requests and checks what they cost, what they
 * leave in stock and when they are refused. Amounts, offers and items are read from replies, as a
 * client would see them. Offers and items arrive as JSON texts within a reply, which the fixture's
 * helpers parse.
 */
#include "loot/rules/GrabBag.h"
#include "loot/tables/GrabBagData.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LootRecords.h"
#include "server/HandlerTest.h"

using testing::Each;
using testing::SizeIs;

namespace {

/// The store has three Fan Bags at 200 diamonds, with four items in each. A Kit Bag is opened with its token.
class BagHandlersTest : public HandlerTest {
protected:
    int Held(const std::string& id) { return Ask(GetAllCurrencyRequest{}).amounts[id]; }

    std::vector<GrabBagOpenData> Open(const OpenBagRequest& request) {
        std::vector<GrabBagOpenData> items;
        for (const std::string& text : Ask(request).items)
            items.push_back(GrabBagOpenData::FromJson(ParseJson(text)->as_object()));
        return items;
    }

    std::map<std::string, GrabBagPurchasableData> GetOffers(const GetPurchasableBagsRequest& request) {
        std::map<std::string, GrabBagPurchasableData> offers;
        for (const std::string& text : Ask(request).bags) {
            const auto offer = GrabBagPurchasableData::FromJson(ParseJson(text)->as_object());
            offers[offer.bagID] = offer;
        }
        return offers;
    }
    // The call to at() throws if the bag is not on offer, so a missing offer is not mistaken for
    // an empty stock.
    int GetStock(const char* bagId) { return GetOffers({}).at(bagId).remainingStock; }

    // The second field chooses payment by token and the third is the number of bags. Requests that
    // pay with tokens leave the last field at its default.
    static OpenBagRequest Buy(std::string bagId, int amount = 1) { return {std::move(bagId), false, amount, true}; }
};

TEST_F(BagHandlersTest, ABagIsPaidOnceAndLeavesTheStockUntilTheNextDay) {
    const int diamonds = Held("HardCurrency");
    Give("HardCurrency", 1000);
    const IncomingRequest request = Build(Buy("FanBag", 2));
    Handle(request);
    // The very same request comes twice, as when a client repeats it after a lost reply. It is
    // paid once: 1000 - 2 * 200 = 600, and one of three bags is left.
    Handle(request);
    EXPECT_EQ(Held("HardCurrency"), diamonds + 600);
    EXPECT_EQ(GetStock("FanBag"), 1);
    // Two bags are refused as a whole when one is left; that one can still be bought below.
    EXPECT_EQ(Post(Buy("FanBag", 2)).GetErrorCode(), ErrorCode::LimitReached);

    const std::vector<GrabBagOpenData> last = Open(Buy("FanBag"));
    EXPECT_THAT(last, SizeIs(4));
    EXPECT_THAT(last, Each(testing::Field(&GrabBagOpenData::remainingStock, 0)));
    EXPECT_EQ(Post(Buy("FanBag")).GetErrorCode(), ErrorCode::LimitReached);

    // The end date of the offer is itself the first moment of the new stock.
    now = GetOffers({}).at("FanBag").EndDate.value();
    EXPECT_EQ(GetStock("FanBag"), 3);
}

TEST_F(BagHandlersTest, TokensOpenSeveralBagsAtOnce) {
    Give("BagToken_Kit", 3);
    // For bags opened with tokens, the stock is the number of tokens held.
    EXPECT_EQ(GetOffers({.useToken = true}).at("KitBag").remainingStock, 3);
    const std::vector<GrabBagOpenData> items = Open({"KitBag", true, 2});
    EXPECT_THAT(GrabBagReassembled::ReassembleBags(items), SizeIs(2));
    // At least, not exactly, since the player may have held some of the item before or drawn it
    // twice.
    for (const GrabBagOpenData& item : items) EXPECT_GE(Held(item.itemID), item.amount);
    EXPECT_EQ(Held("BagToken_Kit"), 1);
}

TEST_F(BagHandlersTest, ARefusedBagCostsNothing) {
    const auto open = [&](const OpenBagRequest& request) { return Post(request).GetErrorCode(); };
    const int diamonds = Held("HardCurrency");
    EXPECT_EQ(open(Buy("FanBag")), ErrorCode::TooLittleCurrency);
    EXPECT_EQ(open({"KitBag", true}), ErrorCode::TooLittleCurrency);
    EXPECT_EQ(open({"FanBag", true}), ErrorCode::BadRequest) << "A diamond is no bag token.";
    EXPECT_EQ(open(Buy("KitBag")), ErrorCode::NotNow) << "Nor is a token a price.";
    EXPECT_EQ(open(Buy("Chest_Star")), ErrorCode::NotNow);
    EXPECT_EQ(open({"Chest_Star", true}), ErrorCode::BadRequest);
    // The stock is checked before the purse, or this would be too little currency. The full price,
    // 200 billion, would not fit into 32 bits.
    EXPECT_EQ(open(Buy("FanBag", 1'000'000'000)), ErrorCode::LimitReached);
    EXPECT_EQ(open(Buy("FanBag", 0)), ErrorCode::BadRequest);
    EXPECT_EQ(open(Buy("Nonsense")), ErrorCode::UnknownId);
    // With enough diamonds, only the end of the sale can be the reason for the refusal.
    Give("HardCurrency", 1000);
    now = GrabBagDataManager::Instance().GetData("FanBag")->Sale.end.value() + std::chrono::seconds(1);
    EXPECT_EQ(open(Buy("FanBag")), ErrorCode::NotNow);
    EXPECT_FALSE(GetOffers({}).contains("FanBag"));
    EXPECT_EQ(Held("HardCurrency"), diamonds + 1000);
}

}  // namespace
