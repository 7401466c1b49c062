// What the dialogs charge, and what their callers hear.

#include "core/time/ServerClock.h"
#include "engine/storage/Preferences.h"
#include "loot/evolution/RosterOrder.h"
#include "profile/PlayerInfoScript.h"
#include "store/PurchasePrompt.h"
#include "store/StoreConfirmModals.h"
#include "store/Upsell.h"
#include "store/contracts/CashContracts.h"
#include "store/offers/OffersDataManager.h"
#include "superstars/tables/WrestlerData.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/screens/UIManager.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum Outcome;

namespace {

/// The running game at an empty front end. The player has 150 diamonds and 5,000 coins.
class StoreDialogsTest : public LaunchTest {
protected:
    StoreDialogsTest() {
        Launch();
        AwaitArrival();
    }
    ~StoreDialogsTest() override { EXPECT_THAT(log.errors, IsEmpty()); }

    static int Held(std::string_view currencyId) { return GRResourceData::Current().GetCurrencyAmount(currencyId); }
    Completion Note() {
        return Completion([this](Outcome outcome) { heard.push_back(outcome); });
    }

    /// Returns what the callers have heard, once nothing is left on the screen, locked or queued.
    std::vector<Outcome> Settle() {
        RunSeconds(2);
        EXPECT_EQ(UIManager::Instance()->GetScreenCount(), 0);
        EXPECT_FALSE(InputLock::IsLocked());
        EXPECT_FALSE(GameNoticeManager::Instance()->IsShowingNotification());
        return std::exchange(heard, {});
    }

    LogCapture log;
    std::vector<Outcome> heard;
};

TEST_F(StoreDialogsTest, TheMissingAmountIsSoldInWholePacksAtThePriceShown) {
    const std::tuple<const char*, int, int, int> cases[] = {
        {"SoftCurrency", 250, 300, 3}, {"HealthPack", 2, 2, 24}, {"SimTicket", 21, 30, 60}};
    for (const auto& [currencyId, missing, gain, price] : cases) {
        const int held = Held(currencyId), diamonds = Held("HardCurrency");
        UpsellJob{currencyId, held + missing}.Start(Note());
        Play(fmt::format("wait text Buy {} \n tap Buy", price));
        EXPECT_THAT(Settle(), ElementsAre(Done)) << currencyId;
        EXPECT_EQ(std::pair(Held(currencyId), Held("HardCurrency")), std::pair(held + gain, diamonds - price));
    }
}

TEST_F(StoreDialogsTest, FurtherTapsAndTheBackKeyDoNothingWhileItPays) {
    UpsellJob{"SoftCurrency", 5100}.Start(Note());
    Play("wait reachable Buy \n server delay 1 \n call Buy OnClickBuy \n call Buy OnClickBuy \n key Back");
    Play("wait holds SoftCurrency 5100 \n call Buy OnClickBuy");
    EXPECT_THAT(Settle(), ElementsAre(Done));
    EXPECT_EQ(Held("HardCurrency"), 149);
}

TEST_F(StoreDialogsTest, EveryWayOutAnswersTheCallerOnceAndCostsNothing) {
    const std::pair<UpsellJob, const char*> cases[] = {
        {{"SoftCurrency", 6000}, "wait reachable Buy \n key Back"},
        {{"SoftCurrency", 6000}, "server refuse -1 \n tap Buy \n tap Modal/text:OK \n wait reachable Buy \n key Back"},
        {{"HardCurrency", 200}, "tap Buy \n tap Till/Cancel \n wait 1 \n key Back"},
        {{"HardCurrency", 99999}, "wait exists descLabel \n expect gone Buy \n wait 1 \n key Back"},
        {{"SoftCurrency", 99999},
         "tap Buy \n wait reachable frontEnd_store_pack_popup/Buy \n key Back \n"
         "wait reachable frontEnd_store_convert/Buy \n key Back"},
        {{"Shard_owl", 5}, "tap Modal/text:OK"},
        {{"HardCurency", 5}, "wait text Modal contains \"cannot be bought\" \n tap Modal/text:OK"}};
    for (const auto& [job, taps] : cases) {
        job.Start(Note());
        Play(taps);
        EXPECT_THAT(Settle(), ElementsAre(Failed)) << taps;
        EXPECT_EQ(std::pair(Held("HardCurrency"), Held("SoftCurrency")), std::pair(150, 5000)) << taps;
    }
}

TEST_F(StoreDialogsTest, AFeeThatIsNotSoldLeadsToWhereItIsFound) {
    const WrestlerData* lobster = WrestlerDataManager::Instance().GetData("CH_lobster");
    RosterOrder{ActivatePromoteMode::Activate, lobster}.OfferWhatIsLacking({"XP_Medium", 50}, Note());
    Play("wait reachable frontEnd_find_item/buttonClose \n key Back");
    EXPECT_THAT(Settle(), ElementsAre(Failed));
}

TEST_F(StoreDialogsTest, ASceneChangeLeavesNobodyWaiting) {
    UpsellJob{"SoftCurrency", 6000}.Start(Note());
    Play("wait reachable Buy");
    UIManager::Instance()->ClearStackImmediate(UIManager::NextScene::Battle);
    EXPECT_THAT(Settle(), ElementsAre(Failed));
}

TEST_F(StoreDialogsTest, MissingDiamondsAreBoughtInTheSmallestPackAndTheConversionGoesOn) {
    UpsellJob{"SoftCurrency", 5000 + 100 * (150 + 81)}.Start(Note());
    Play("tap Buy \n wait text frontEnd_store_pack_popup/ItemCount contains 440");
    Play("tap frontEnd_store_pack_popup/Buy \n tap Till/Buy");
    EXPECT_THAT(Settle(), ElementsAre(Done));
    EXPECT_EQ(std::pair(Held("HardCurrency"), Held("SoftCurrency")), std::pair(440 - 81, 28100));
}

TEST_F(StoreDialogsTest, APromptAsksWhoCanPayAndSellsDiamondsToWhoCannot) {
    int agreements = 0;
    const auto agree = [&] { ++agreements; };
    PurchasePrompt prompt{
        .title = "Doctor's orders", .question = "Heal all for <val1>?", .cost = 150, .actionText = ""};
    prompt.Show(agree);
    Play("wait text Modal/body contains \"Heal all for 150 Diamonds?\" \n tap Modal/buttonNo");
    prompt.Show(agree);
    Play("wait text Modal/purchaseCost 150 \n tap Modal/buttonPurchase");
    Settle();
    EXPECT_EQ(agreements, 1);

    prompt.cost = 151;
    prompt.Show(agree);
    Play("tap Buy \n tap Till/Buy");
    Settle();
    EXPECT_EQ(agreements, 2);
}

TEST_F(StoreDialogsTest, SeveralCostsShareOnePriceAndWhatThatUsesUpIsOfferedToo) {
    const UpsellJob job{.currencyId = "SoftCurrency",
                        .amountCost = 6000,
                        .furtherCosts = {{"HealthPack", Held("HealthPack") + 1}, {"HardCurrency", 150}}};
    job.Start(Note());
    Play("wait text Buy 22 \n tap Buy \n wait text descLabel contains \" 22 \"");
    EXPECT_THAT(heard, IsEmpty());
    Play("tap frontEnd_store_pack_popup/Buy \n tap Till/Buy");
    EXPECT_THAT(Settle(), ElementsAre(Done));
    EXPECT_EQ(Held("HardCurrency"), 150 - 22 + 80);
}

TEST_F(StoreDialogsTest, AnOfferCanBeBoughtAfterACancelAndItsGoodsArePresentedFirst) {
    ASSERT_TRUE(StoreConfirmModals::OpenOfferModal("Rookie", Note()));
    Play("wait text Buy $2.99 \n expect text priceNote $5.99 \n tap Buy \n tap Till/Cancel \n wait 1");
    EXPECT_TRUE(StoreConfirmModals::OpenOfferModal("Storm", Note()));
    EXPECT_FALSE(StoreConfirmModals::OpenOfferModal("unknown", Note()));
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre(Failed, Failed));

    Play("tap Buy \n tap Till/Buy \n wait reachable Collect \n expect exists prizes/text:x200");
    EXPECT_THAT(heard, IsEmpty());
    Play("tap Collect");
    EXPECT_THAT(Settle(), ElementsAre(Done));
    EXPECT_EQ(Held("HardCurrency"), 350);
    EXPECT_FALSE(StoreConfirmModals::OpenOfferModal("Rookie")) << "It is sold out.";
}

TEST_F(StoreDialogsTest, OfTheRunningOffersTheSmallestThatIsEnoughIsMade) {
    Upsell::ShowCurrencyOffer("HardCurrency", 441, Note(), {});
    Play("wait text Buy $9.99 \n tap Buy \n tap Till/Buy");
    EXPECT_THAT(Settle(), ElementsAre(Done));
    EXPECT_EQ(Held("HardCurrency"), 150 + 960);

    GRCashContractOffers::Current().validOffers = {{"Contract_Week"}};
    UpsellJob{"ContractToken_Week", 1}.Start(Note());
    Play("wait reachable frontEnd_store_pack_popup/Buy \n key Back");
    EXPECT_THAT(Settle(), ElementsAre(Failed));
}

TEST_F(StoreDialogsTest, AnOfferThatRunsOutClosesUnlessItIsBeingPaid) {
    const auto openStorm = [this] {
        const OfferPtr storm = OffersDataManager::Instance()->FindOffer("Storm");
        storm->OfferInteractedDate =
            QZUtils::ServerTimeUtc() - std::chrono::minutes(storm->DurationInMin) + std::chrono::seconds(60);
        StoreConfirmModals::Show(StoreOrder::Of(storm), Note());
        Play("wait reachable Buy");
    };
    openStorm();
    Play("server clock 2 minutes \n wait gone frontEnd_store_detail");
    EXPECT_THAT(Settle(), ElementsAre(Failed));

    openStorm();
    Play("tap Buy \n wait reachable Till/Buy \n server clock 2 minutes \n wait 1 \n tap Till/Buy \n tap Collect");
    EXPECT_THAT(Settle(), ElementsAre(Done));
}

TEST_F(StoreDialogsTest, AVideoThatPaysTheHeartLetsTheActionGoOn) {
    Preferences::SetInt("AdsConsent", 1);
    UpsellJob job = UpsellJob::ForHeart();
    job.amountCost = Held("HealthPack") + 1;
    job.Start(Note());
    Play("wait text videoStatus contains free \n tap Watch \n wait exists Trailer");
    EXPECT_THAT(heard, IsEmpty());
    Play("wait gone Trailer \n wait answered");
    EXPECT_THAT(Settle(), ElementsAre(Done));
}

}  // namespace
