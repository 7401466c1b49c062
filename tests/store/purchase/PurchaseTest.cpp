// No award is lost or doubled, wherever the game or the server dies.

#include "engine/storage/Preferences.h"
#include "net/api/YKMultiplayer.h"
#include "profile/PlayerInfoScript.h"
#include "store/offers/OffersDataManager.h"
#include "store/purchase/GRIAPManager.h"
#include "store/purchase/LocalStore.h"
#include "support/LaunchTest.h"
#include "ui/framework/input/InputLock.h"

namespace {

constexpr char answerRetry[] = R"(server pretend "[[1000, 0, {\"result\": \"retry\"}]]" at verify_and_award)";

class PurchaseTest : public LaunchTest {
protected:
    PurchaseTest() {
        Launch();
        AwaitArrival();
        diamondsAtStart = GRResourceData::Current().HardCurrency();
    }

    bool Buy(std::string offerId = "Offer_Diamonds_80") {
        outcome.reset();
        return GRIAPManager::Instance()->PurchaseProduct("diamonds_80", "Diamonds_80", offerId,
                                                         Completion([this](Outcome how) { outcome = how; }));
    }

    int GetGain() const { return GRResourceData::Current().HardCurrency() - diamondsAtStart; }
    static size_t CountOwned() { return LocalStore::ReadOwned().size(); }
    static size_t CountPending() { return PendingPurchases::ReadAll().size(); }

    /// The record of a purchase is removed in the frame that brings its award, so a death also comes between the two.
    static void DieWhen(const std::function<bool()>& isThere) {
        const Ref<GRIAPManager> manager = GRIAPManager::Instance();
        const auto dieIfThere = [&] {
            if (manager && isThere()) Destroy(manager->GetObject());
        };
        GRResourceData::Current().onProcessInventoryUpdate.Connect(&*manager, [&](bool) { dieIfThere(); });
        for (int frame = 0; frame < 600 && manager; ++frame) {
            dieIfThere();
            RunFrames(1);
        }
        ASSERT_FALSE(manager);
    }

    int diamondsAtStart = 0;
    std::optional<Outcome> outcome;
};

TEST_F(PurchaseTest, OnlyAPaidPurchaseGrantsAndEveryEndUnlocks) {
    const std::tuple<const char*, Outcome, int> cases[] = {{"tap Till/Cancel", Outcome::Failed, 0},
                                                           {"tap Till/Fail \n tap Modal/text:OK", Outcome::Failed, 0},
                                                           {"tap Till/Buy", Outcome::Done, 80}};
    Show(R"({"use": "ui/services"})");
    for (const auto& [taps, expected, gain] : cases) {
        ASSERT_TRUE(Buy());
        EXPECT_FALSE(GRIAPManager::Instance()->PurchaseProduct("diamonds_80", "Diamonds_80", "")) << "a double tap";
        Play(taps);
        RunSeconds(1);
        EXPECT_EQ(outcome, expected) << taps;
        EXPECT_EQ(GetGain(), gain) << taps;
        EXPECT_FALSE(InputLock::IsLocked());
        EXPECT_EQ(CountOwned() + CountPending(), 0u);
    }
    EXPECT_EQ(GRPlayerData::Current().HighestPurchase, 99);
}

TEST_F(PurchaseTest, EveryDeathEndsInExactlyOneAward) {
    struct Death {
        const char* moment;
        const char* before;
        std::function<bool()> isThere;
    };
    int awards = 0;
    const Death deaths[] = {
        {"after the payment", "", [] { return CountOwned() == 1 && CountPending() == 0; }},
        {"after the save", "", [] { return CountOwned() == 1 && CountPending() == 1; }},
        {"after consuming", "", [] { return CountOwned() == 0 && CountPending() == 1; }},
        {"after the award, whose reply is late", "server delay 5 at verify_and_award",
         [] { return CountOwned() == 0 && YKMultiplayer::Instance()->IsBlocked(); }},
        {"before the record is removed", "", [&] { return GetGain() == 80 * (awards + 1) && CountPending() == 1; }}};
    for (const Death& death : deaths) {
        SCOPED_TRACE(death.moment);
        Play(death.before);
        ASSERT_TRUE(Buy());
        Play("wait reachable Till/Buy \n call Till OnClickBuy");
        DieWhen(death.isThere);
        RunSeconds(6);
        Play("server kill \n server start");

        Play(answerRetry);
        Reload();
        AwaitArrival();
        EXPECT_EQ(CountPending(), 1u);
        Reload();
        AwaitArrival();
        EXPECT_EQ(GetGain(), 80 * ++awards);
        EXPECT_EQ(CountOwned() + CountPending(), 0u);
    }
}

TEST_F(PurchaseTest, WhatIsPendingIsDeliveredBeforeAnythingElseIsBought) {
    Show(R"({"use": "ui/services"})");
    Play(answerRetry);
    Buy();
    Play("tap Till/Buy \n tap Modal/text:OK \n wait 1");
    EXPECT_EQ(outcome, Outcome::Failed);
    EXPECT_EQ(GetGain(), 0);

    EXPECT_FALSE(Buy());
    Play("wait text Modal contains arrived \n expect gone Till \n tap Modal/text:OK \n wait 1");
    EXPECT_EQ(GetGain(), 80);
    EXPECT_TRUE(Buy());
}

TEST_F(PurchaseTest, APaymentWithoutAPayloadIsDeliveredByItsProduct) {
    const Ref<LocalStore> store = GRIAPManager::Instance()->GetObject().GetComponent<LocalStore>();
    PlatformStore::Payment payment;
    for (const char* productId : {"diamonds_80", "offer_step1"}) {
        store->StartRoutine(store->PurchaseProduct(productId, "torn", &payment));
        Play("tap Till/Buy \n wait 1");
    }
    Reload();
    AwaitArrival();
    EXPECT_EQ(GetGain(), 80 + 120);
    EXPECT_EQ(CountOwned() + CountPending(), 0u);
}

TEST_F(PurchaseTest, TheListKeepsReceiptsByteForByteAndNeverOverwritesWhatItCannotRead) {
    Preferences::SetString("pendingPurchases", "<torn");
    const PendingPurchase foreign{"product", "",  "package", " a\r\n<b> & \"c\"\r", " ", "order", "EUR", "",
                                  499,       599, "somebody"};
    ASSERT_TRUE(PendingPurchases::Add(foreign));
    ASSERT_TRUE(PendingPurchases::Add(foreign));
    EXPECT_EQ(PendingPurchases::ReadAll(), std::vector{foreign});
    EXPECT_THAT(Preferences::GetString("pendingPurchases.unreadable"), testing::HasSubstr("<torn"));
    EXPECT_TRUE(Buy()) << "another player's record holds nobody up";
}

TEST(PriceTest, TheSymbolMovesAndHalfCentsGoToTheEvenOne) {
    using QelIAPPriceFormatter::changePriceFormat;
    EXPECT_EQ(changePriceFormat("€ 4,99", "<price> <symbol>"), "4,99 €");
    EXPECT_EQ(changePriceFormat("US 4.99 $", "<price> <symbol>"), "US 4.99 $");
    EXPECT_EQ(changePriceFormat("$4.99", "<price>"), "$4.99");
    EXPECT_EQ(changePriceFormat("1 234,50\u00a0€", "<symbol><price>"), "€1 234,50");
    const auto priceOf = [](int64_t micros) {
        return QelIAPProduct::Of({"", "", "", " ", "USD", micros}).priceFormatted;
    };
    EXPECT_EQ(priceOf(4'985'000), "$4.98");
    EXPECT_EQ(priceOf(1'234'995'000), "$1,235.00");
}

}  // namespace
