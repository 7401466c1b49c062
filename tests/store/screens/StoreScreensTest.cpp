// What the store lists, and how its lists follow the server and the clock.

#include "core/gates/FeatureGateData.h"
#include "core/text/QelLocalization.h"
#include "loot/rules/ShardUnlocks.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "profile/save/Saved.h"
#include "store/Checkout.h"
#include "store/SeasonStore.h"
#include "store/Upsell.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"
#include "store/rules/GoldUpsell.h"
#include "store/rules/StoreSaveData.h"
#include "store/rules/StoreTabs.h"
#include "superstars/tables/PosterData.h"
#include "support/LaunchTest.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/UIManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> GetIds(const std::vector<OfferPtr>& offers) {
    std::vector<std::string> ids;
    for (const OfferPtr& offer : offers) ids.push_back(offer->ID);
    return ids;
}

using GoldUpsellTest = ProfileTest;

TEST_F(GoldUpsellTest, TheTwoSmallestBundlesThatAreEnoughComeBeforeTheSupplies) {
    const std::pair<const char*, int> rows[] = {{"Bundles", 500}, {"Support", 250}, {"Bundles", 100},
                                                {"Bundles", 300}, {"Bundles", 200}, {"Character", 900},
                                                {"Standard", 900}};
    JsonArray records;
    for (const auto& [type, coins] : rows) {
        records.push_back(JsonObject{{"OffersID", std::to_string(coins)},
                                     {"OfferType", type},
                                     {"Bonus1", "HardCurrency:1000"},
                                     {"Bonus2", fmt::format("SoftCurrency:{}", coins)}});
    }
    const auto choose = [&](int required, bool showAll) {
        return GetIds(GoldUpsell::SortGoldUpsell(ReadOffers(records), required, showAll));
    };
    EXPECT_THAT(choose(150, false), ElementsAre("200", "300", "250"));
    EXPECT_THAT(choose(150, true), ElementsAre("200", "300", "500", "250"));
    EXPECT_THAT(choose(500, false), ElementsAre("500"));
    EXPECT_THAT(choose(501, true), IsEmpty());
}

/// The running game at an empty front end. The player has 150 diamonds and 5,000 coins.
class StoreScreensTest : public LaunchTest {
protected:
    StoreScreensTest() {
        Launch();
        AwaitArrival();
    }

    static void OpenStore(StoreTabType tab) {
        UIManager::Instance()->QueuePush("frontEnd_store", ScreenInfo().Add("tab", tab));
        RunSeconds(1);
    }

    /// Switches on just these gates.
    static void SetGates(std::string_view rows) {
        FeatureGateDataManager::Instance().Unload();
        FeatureGateDataManager::Instance().LoadText(rows);
    }

    static std::vector<std::string> GetSeasonIds() { return GetIds(FindFirst<SeasonStore>()->GetOffers()); }
};

TEST_F(StoreScreensTest, OffersLeaveAndComeWhileTheStoreIsOpen) {
    OpenStore(StoreTabType::Bundles);
    Play(R"(expect gone Step2
            tap list/Step1/Price
            tap Till/Buy
            tap Collect
            wait text Step2/Price $4.99
            expect gone Step1
            expect text Storm 10
            expect text Rookie contains "5"
            server clock 49 hours
            server give SoftCurrency 1
            wait gone Storm
            expect exists Rookie)");
}

TEST_F(StoreScreensTest, NoMoneyIsAskedForAnOfferThatIsSoldOutOrOfAnOwnedWrestlerOrABankThatIsNotFull) {
    const StoreOrder rookie = StoreOrder::Of(OffersDataManager::Instance()->FindOffer("Rookie"));
    Checkout::Buy(rookie);
    Play("tap Till/Buy \n tap Collect \n wait 1");
    const StoreOrder yeti = StoreOrder::Of(OffersDataManager::Instance()->FindOffer("Yeti"));
    Play("server give CH_yeti \n wait 1");
    for (const StoreOrder& order :
         {rookie, yeti, StoreOrder::Of(OffersDataManager::Instance()->FindOffer("PiggyBank"))}) {
        std::optional<Outcome> outcome;
        Checkout::Buy(order, Completion([&outcome](Outcome how) { outcome = how; }));
        Play("wait 1 \n expect gone Till");
        EXPECT_EQ(outcome, Outcome::Failed) << order.offer->ID;
    }
}

TEST_F(StoreScreensTest, ASwipeGoesRoundTheTabs) {
    OpenStore(StoreTabType::Cash);
    Play(R"(expect exists Diamonds_80
            flick 100 500 by 400 0
            wait exists Yeti
            flick 500 500 by -400 0
            wait exists Diamonds_80)");
}

TEST_F(StoreScreensTest, TheSeasonStoreRestocksByItselfWithEitherGateAndAfterARefusal) {
    for (const char* gates : {R"([{"id": "season_store_v2", "a": true}])", "[]"}) {
        SetGates(gates);
        OpenStore(StoreTabType::Friends);
        RunSeconds(4);
        const std::vector<std::string> before = GetSeasonIds();
        ASSERT_EQ(before.size(), 3u) << gates;
        Play(fmt::format(R"(server clock 24 hours
                            server give SoftCurrency 1
                            server refuse -1 at offers/get
                            wait 5
                            expect text {0}/Price Refreshing...
                            wait gone {0} within 40)",
                         before[0]));
        EXPECT_EQ(GetSeasonIds().size(), 3u) << gates;
        EXPECT_FALSE(FindFirst<SeasonStore>()->IsRefreshing()) << gates;
        UIManager::Instance()->QueuePop();
        RunSeconds(1);
    }
}

TEST_F(StoreScreensTest, ASeparateSeasonStoreSellsUntilItsStockIsGone) {
    SetGates(R"([{"id": "season_store_v2", "a": true}, {"id": "separated_ticket_store", "a": true}])");
    OpenStore(StoreTabType::Friends);
    Play("expect gone Season");
    UIManager::Instance()->QueuePush("UI_FrontEnd_Rotating_Store");
    Play("wait exists Season");
    EXPECT_FALSE(Saved<RotatingStoreSaveData>().IsNewDataAvailable);

    const std::string id = OffersManager::Instance()->seasonOffers.at(0)->ID;
    for (int i = 0; i < 2; ++i) Play(fmt::format("tap {}/Price \n tap Buy \n wait gone frontEnd_store_shards", id));
    Play(fmt::format("wait text {0}/Price \"Sold out\" \n tap {0} \n wait 1 \n expect gone frontEnd_store_shards", id));
    EXPECT_EQ(GRResourceData::Current().HardCurrency(), 90);
}

TEST_F(StoreScreensTest, AWrestlerWhomThePlayerHasNotMetLeadsToHisShardsOnTheShelf) {
    OffersManager::GetSeasonStoreOffers()->Execute();
    RunSeconds(1);
    const OfferPtr offer = OffersManager::Instance()->seasonOffers.at(0);
    const PosterData* poster = ShardUnlocks::FindPoster(offer->GetGoods().at(0).GetItemID());
    UIManager::Instance()->QueuePush("frontEnd_compendium");
    // He has been met as soon as the player has some of them.
    Play(fmt::format(R"(tap Skip
                        tap FriendsTab
                        tap "list/text:{0}"
                        tap frontEnd_store_shards/Buy
                        wait gone frontEnd_store_shards
                        tap "list/text:{0}"
                        wait exists frontEnd_compendium_friends_details)",
                     QelLocalization::Get(poster->Name)));
}

TEST_F(StoreScreensTest, TheGoldUpsellAnswersOnceWhenItHasLeft) {
    const std::tuple<const char*, Outcome, int> cases[] = {
        {"tap Takings/Price \n tap Till/Cancel \n wait 1 \n key Back", Outcome::Failed, 5000},
        {"expect gone Storm \n tap Takings/Price \n tap Till/Buy", Outcome::Done, 65000}};
    for (const auto& [taps, expected, coins] : cases) {
        std::vector<Outcome> heard;
        Upsell::ShowGoldUpsell(55000, Completion([&](Outcome outcome) {
                                   heard.push_back(outcome);
                                   EXPECT_EQ(UIManager::Instance()->GetScreenCount(), 0);
                               }),
                               {});
        RunSeconds(1);
        Play(taps);
        RunSeconds(3);
        EXPECT_THAT(heard, ElementsAre(expected)) << taps;
        EXPECT_EQ(GRResourceData::Current().SoftCurrency(), coins);
        EXPECT_FALSE(InputLock::IsLocked());
    }
}

TEST_F(StoreScreensTest, ASalesOfferThatPressesItsOwnPlateStillAsksThePlayer) {
    const OfferPtr offer = OffersDataManager::Instance()->FindOffer("Storm");
    offer->AutoClickBuyButton = true;
    UIManager::Instance()->QueuePush("frontEnd_sales_offer", ScreenInfo().Add("offer", offer));
    Play(R"(tap Till/Cancel
            wait 2
            expect gone Till
            expect holds HardCurrency 150
            tap frontEnd_sales_offer/Buy
            tap Till/Buy
            tap Collect
            expect holds HardCurrency 950
            expect gone frontEnd_sales_offer)");
}

}  // namespace
