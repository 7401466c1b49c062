#include "battle/board/tables/LevelData.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/StoreRecords.h"
#include "server/GameServer.h"
#include "server/HandlerTest.h"
#include "server/profile/StoredPlayer.h"
#include "store/rules/Receipt.h"
#include "store/tables/OffersData.h"
#include "store/tables/StoreData.h"

using namespace std::chrono_literals;

namespace {

class StoreHandlersTest : public HandlerTest {
protected:
    Receipt Pay(std::string packageId, std::string offerId = {}) {
        const std::string productId = StoreDataManager::Instance().GetData(packageId)->ProductID_Google;
        return {std::to_string(++orders), server->config.bundleIdentifier, productId,
                DeveloperPayload{packageId, offerId, player.id}.ToText()};
    }

    VerifyAndAwardPurchaseRequest Present(const Receipt& receipt) const {
        const DeveloperPayload payload = DeveloperPayload::FromText(receipt.developerPayload).value();
        return {.store = "gp",
                .productId = receipt.productId,
                .packageId = payload.packageId,
                .offerId = payload.offerId,
                .receipt = receipt.ToText(),
                .signature = Receipt::Sign(receipt.ToText(), server->config.storeKey)};
    }

    std::string Verify(const VerifyAndAwardPurchaseRequest& request) {
        return std::string(Ask(request).result.at("result").as_string());
    }

    int Held(std::string_view currencyId) {
        int amount = 0;
        AsHandler([&](Call& call) { amount = StoredPlayer::Of(call).GetCurrencyAmount(currencyId); });
        return amount;
    }

    OfferPtr FindOffer(std::string_view id) {
        const std::vector<OfferPtr> offers = ReadOffers(Ask(GetOffersRequest()).offers);
        const auto found = std::ranges::find(offers, id, &OffersData::ID);
        return found == offers.end() ? nullptr : *found;
    }

    std::vector<OfferPtr> GetSeason() { return ReadOffers(Ask(GetLimitedOffersRequest()).offers); }
    static ConvertCurrencyRequest Buy(const OffersData& offer) { return {offer.hardCurrencyPackageID, 0, offer.ID}; }

    int orders = 0;
    const int diamonds = Held("HardCurrency");
};

TEST_F(StoreHandlersTest, AReceiptIsAwardedOnceHoweverOftenItComes) {
    const VerifyAndAwardPurchaseRequest request = Present(Pay("Diamonds_80"));
    EXPECT_TRUE(Post(request).Find(PurchaseAwardedMessage::type));
    Restart();
    const Envelope again = Post(request);
    EXPECT_EQ(again.Read<ResultMessage>().result.at("result"), "okay");
    EXPECT_FALSE(again.Find(PurchaseAwardedMessage::type));
    EXPECT_EQ(Held("HardCurrency"), diamonds + 80);
}

TEST_F(StoreHandlersTest, AReceiptWithoutAPayloadPaysForItsProductAndOnlyForOnePlayer) {
    Receipt receipt = Pay("Diamonds_80");
    VerifyAndAwardPurchaseRequest request = Present(receipt);
    receipt.developerPayload = "torn";
    request.receipt = receipt.ToText();
    request.signature = Receipt::Sign(request.receipt, server->config.storeKey);
    VerifyAndAwardPurchaseRequest dearer = request;
    dearer.packageId = "Diamonds_2080";
    EXPECT_EQ(Verify(dearer), "rejected");
    EXPECT_EQ(Verify(request), "okay");
    EXPECT_EQ(Held("HardCurrency"), diamonds + 80);

    player = LogIn("another device");
    EXPECT_EQ(Verify(request), "rejected");
    EXPECT_EQ(Held("HardCurrency"), diamonds);
}

TEST_F(StoreHandlersTest, AForgedOrForeignReceiptGetsNothing) {
    using Request = VerifyAndAwardPurchaseRequest;
    const auto changed = [this](std::function<void(Receipt&)> beforeSigning, std::function<void(Request&)> afterwards) {
        Receipt receipt = Pay("Diamonds_80");
        if (beforeSigning) beforeSigning(receipt);
        Request request = Present(receipt);
        if (afterwards) afterwards(request);
        return request;
    };
    const auto withPayload = [](DeveloperPayload payload) {
        return [payload](Receipt& receipt) { receipt.developerPayload = payload.ToText(); };
    };
    const std::pair<const char*, Request> cases[] = {
        {"another key", changed({}, [](Request& r) { r.signature = Receipt::Sign(r.receipt, "guess"); })},
        {"changed text", changed({}, [](Request& r) { r.receipt += " "; })},
        {"a dearer package", changed({}, [](Request& r) { r.packageId = "Diamonds_2080"; })},
        {"an offer beside", changed({}, [](Request& r) { r.offerId = "Storm"; })},
        {"another program", changed([](Receipt& r) { r.bundleId = "game.other"; }, {})},
        {"refunded", changed([](Receipt& r) { r.state = Receipt::State::Refunded; }, {})},
        {"another player", changed(withPayload({"Diamonds_80", "", "somebody"}), {})},
        {"a cheap product for a dear package", changed(withPayload({"Diamonds_2080", "", player.id}), {})},
        {"a cheap package for a dear offer", changed(withPayload({"Diamonds_80", "Storm", player.id}), {})}};
    for (const auto& [name, request] : cases) EXPECT_EQ(Verify(request), "rejected") << name;
    EXPECT_EQ(Held("HardCurrency"), diamonds);
}

TEST_F(StoreHandlersTest, APaidOfferIsDeliveredAlsoWhenSoldOutAndOpensTheNextStep) {
    EXPECT_FALSE(FindOffer("Step2"));
    const Receipt first = Pay("Pack_Step1", "Step1");
    const Receipt second = Pay("Pack_Step1", "Step1");
    EXPECT_EQ(Verify(Present(first)), "okay");
    EXPECT_EQ(FindOffer("Step1")->stock, 0);
    EXPECT_TRUE(FindOffer("Step2"));
    EXPECT_EQ(Verify(Present(second)), "okay");
    EXPECT_EQ(Held("HardCurrency"), diamonds + 2 * 120);
}

TEST_F(StoreHandlersTest, TheSeasonStoreSellsOnlyItsStockAndChangesItByTimeOrForAPrice) {
    Give("HardCurrency", 1000);
    const std::vector<OfferPtr> shelf = GetSeason();
    ASSERT_EQ(shelf.size(), 3u);
    const OffersData& offer = *shelf.front();
    EXPECT_EQ(Post(ConvertCurrencyRequest{offer.hardCurrencyPackageID, 0, ""}).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_EQ(Post(ConvertCurrencyRequest{offer.hardCurrencyPackageID, 1, offer.ID}).GetErrorCode(),
              ErrorCode::BadRequest);
    Ask(Buy(offer));
    Ask(Buy(offer));
    EXPECT_EQ(Post(Buy(offer)).GetErrorCode(), ErrorCode::LimitReached);
    EXPECT_EQ(Held("HardCurrency"), diamonds + 1000 - 60);

    const int coins = Held("SoftCurrency");
    const std::vector<OfferPtr> refreshed = ReadOffers(Ask(RefreshLimitedOffersRequest()).offers);
    EXPECT_EQ(Held("SoftCurrency"), coins - 500);
    EXPECT_EQ(Post(Buy(*shelf.back())).GetErrorCode(), ErrorCode::NotNow);
    now += 24h;
    EXPECT_EQ(Post(Buy(*refreshed.back())).GetErrorCode(), ErrorCode::NotNow);
}

TEST_F(StoreHandlersTest, TheSeasonStoreSellsOnlyShardsOfWrestlersWhomThePlayerLacks) {
    const auto getIds = [](const std::vector<OfferPtr>& offers) {
        std::vector<std::string> ids;
        for (const OfferPtr& offer : offers) ids.push_back(offer->ID);
        return ids;
    };
    for (const char* key : {"boogie", "diva", "lobster", "chef", "gardener", "mothwing", "robot", "oma"})
        Give(std::string("CH_") + key);
    const auto areLeft = testing::ElementsAre("Offer_Season_phantom", "Offer_Season_owl", "Offer_Season_yeti");
    EXPECT_THAT(getIds(ReadOffers(Ask(RefreshLimitedOffersRequest()).offers)), areLeft);
    now += 24h;
    EXPECT_THAT(getIds(GetSeason()), areLeft);

    // Whoever has been signed leaves the shelf at once, and nobody pays for an empty one.
    Give("CH_owl");
    EXPECT_THAT(getIds(GetSeason()), testing::ElementsAre("Offer_Season_phantom", "Offer_Season_yeti"));
    for (const char* key : {"phantom", "yeti"}) Give(std::string("CH_") + key);
    const int coins = Held("SoftCurrency");
    EXPECT_EQ(Post(RefreshLimitedOffersRequest()).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(Held("SoftCurrency"), coins);
}

TEST_F(StoreHandlersTest, NeitherAWrestlerNorAnOutfitIsOfferedToWhoeverHasIt) {
    for (const auto& [offerId, itemId] : {std::pair("Yeti", "CH_yeti"), std::pair("Gala", "Skin_comet_Gala")}) {
        EXPECT_TRUE(FindOffer(offerId));
        Give(itemId);
        EXPECT_FALSE(FindOffer(offerId)) << offerId;
    }
}

TEST_F(StoreHandlersTest, WonLevelsFillTheBankUntilItsTimeIsOverAndATrialIsFreeOnce) {
    const int hearts = Held("HealthPack");
    const StartLevelRequest trial{.levelId = LevelDataManager::Instance().GetData(0)->ID, .trialOffers = {"Yeti"}};
    StartLevelRequest withoutWrestler = trial;
    withoutWrestler.trialOffers = {"Storm"};
    EXPECT_EQ(Post(withoutWrestler).GetErrorCode(), ErrorCode::TrialRefused);
    EndLevelRequest report;
    report.levelId = trial.levelId;
    report.attemptId = Ask(trial).attemptId;
    EXPECT_EQ(Held("HealthPack"), hearts);
    report.win = report.stars = 1;
    report.trialOffers = trial.trialOffers;
    Ask(report);
    EXPECT_EQ(Post(StartLevelRequest{.levelId = LevelDataManager::Instance().GetData(1)->ID, .trialOffers = {"Yeti"}})
                  .GetErrorCode(),
              ErrorCode::TrialRefused);

    now += 167h;
    EXPECT_EQ(FindOffer("PiggyBank")->CurrentFill, 20);
    now += 1h;
    EXPECT_EQ(FindOffer("PiggyBank")->CurrentFill, 0);
    now -= 1000h;
    EXPECT_LE(*FindOffer("PiggyBank")->OfferExpiresDate, now + 168h) << "The clock was ahead.";
}

TEST_F(StoreHandlersTest, ABankThatIsPaidLateLeavesTheNextOneAlone) {
    const auto pay = [this] { return Verify(Present(Pay("Pack_PiggyBank", "PiggyBank"))); };
    Ask(StoreOfferStateRequest{.offerIds = {"PiggyBank"}, .fillAmount = 20});
    EXPECT_EQ(pay(), "okay");
    EXPECT_EQ(Held("HardCurrency"), diamonds + 400);
    EXPECT_EQ(FindOffer("PiggyBank")->CurrentFill, 20);
    EXPECT_EQ(FindOffer("PiggyBank")->stock, 1);

    Ask(StoreOfferStateRequest{.offerIds = {"PiggyBank"}, .fillAmount = 400});
    EXPECT_EQ(pay(), "okay");
    EXPECT_EQ(FindOffer("PiggyBank")->CurrentFill, 0);
    EXPECT_EQ(FindOffer("PiggyBank")->stock, 0);
}

TEST_F(StoreHandlersTest, OnlyADeveloperMaySetAFillOrResetAStock) {
    ServerConfig forPlayers = server->config;
    forPlayers.hasTestControls = false;
    server.reset();
    server = std::make_unique<GameServer>(forPlayers);
    EXPECT_EQ(Post(StoreOfferStateRequest{.offerIds = {"PiggyBank"}, .fillAmount = 400}).GetErrorCode(),
              ErrorCode::NotNow);
    EXPECT_EQ(Post(ResetOfferStateRequest{{"Storm"}}).GetErrorCode(), ErrorCode::NotNow);
}

TEST_F(StoreHandlersTest, AContractPaysOneBagADayAndIsThenOfferedAsARenewal) {
    const ClaimCashContractRewardsRequest claim{"Contract_Week"};
    EXPECT_EQ(Post(StartCashContractRequest{"ContractToken_Week"}).GetErrorCode(), ErrorCode::TooLittleCurrency);
    Verify(Present(Pay("Pack_Week", "Week")));
    Ask(StartCashContractRequest{"ContractToken_Week"});
    EXPECT_THAT(*Ask(GetPlayerCashContractsRequest()).offers, testing::IsEmpty());
    for (int day = 1; day <= 7; ++day) {
        EXPECT_EQ(Ask(claim).contract.claims, day);
        now += 24h - 1s;
        EXPECT_EQ(Post(claim).GetErrorCode(), ErrorCode::NotNow);
        now += 1s;
    }
    EXPECT_EQ(Post(claim).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_TRUE(Ask(GetPlayerCashContractsRequest()).offers->at("Contract_Month").isRenewal);
    now += 72h;
    EXPECT_FALSE(Ask(GetPlayerCashContractsRequest()).offers->at("Contract_Month").isRenewal);
}

}  // namespace
