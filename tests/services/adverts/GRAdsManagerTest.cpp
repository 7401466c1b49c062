#include "services/adverts/GRAdsManager.h"

#include "core/codecs/Hmac.h"
#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "engine/storage/Preferences.h"
#include "net/transport/JVSettings.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "services/adverts/HouseAds.h"
#include "services/adverts/tables/QelAdNetworkAdsData.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "support/ItemTables.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "support/TextTables.h"

namespace {

using View = QelAdsProvider::View;

/// A network whose videos last one second and end as the test says.
class ScriptedNetwork : public QelAdsProvider {
public:
    View::Result result = View::Result::Watched;
    bool hasVideos = true;
    int shown = 0;

    void LoadRewardedVideo(std::string, Completion loaded) override { hasVideos ? loaded.Done() : loaded.Fail(); }
    bool IsRewardedVideoAvailable(std::string_view) const override { return hasVideos; }
    Routine ShowRewardedVideo(std::string, VideoCustomData customData, View* view) override {
        ++shown;
        co_await RealSeconds(1);
        view->result = result;
        view->receipt = VideoReceipt{std::to_string(shown), customData}.ToText();
        view->signature = Hmac::Sign(view->receipt, JVSettings::storeKey);
    }
    Routine ShowInterstitial() override { co_return; }
};
COMPONENT(ScriptedNetwork);

/// The running game at an empty front end, with a player who has won fifty levels and agreed to adverts.
class GRAdsManagerTest : public LaunchTest {
protected:
    GRAdsManagerTest() {
        Launch();
        AwaitArrival();
        Preferences::SetInt("AdsConsent", 1);
        Play("server give Level 50 \n wait answered");
        UseScriptedNetwork();
    }

    void UseScriptedNetwork() {
        network = GRAdsManager::Instance()->GetObject().AddComponent<ScriptedNetwork>();
        GRAdsManager::Instance()->adsProvider = network;
    }

    /// Runs frames until the video's completion has been answered.
    Outcome Watch(std::string_view placement) {
        std::optional<Outcome> answer;
        GRAdsManager::Instance()->ShowRewardedVideo(placement, Completion([&](Outcome outcome) { answer = outcome; }));
        EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }));
        return answer.value_or(Outcome::Dropped);
    }

    static int GetDiamonds() { return GRResourceData::Current().HardCurrency(); }

    Ref<ScriptedNetwork> network;
};

TEST(QelAdRewardsDataTest, AnEmptyCellIsNoCooldownOfItsOwn) {
    const TextTables tables;
    MiscParams::Instance().LoadText(R"([{"Parameter": "AdvertVideoCooldownMinutes", "Value": 30}])");
    const std::pair<JsonObject, int> cases[] = {
        {{}, 30}, {{{"Cooldown", ""}}, 30}, {{{"Cooldown", 0}}, 0}, {{{"Cooldown", "2"}}, 120}};
    for (const auto& [columns, minutes] : cases) {
        QelAdRewardsData row;
        row.Populate(columns);
        EXPECT_EQ(row.cooldownMinutes, minutes) << WriteJson(columns);
    }
}

TEST(QelAdRewardsDataTest, BlanksAroundARewardAndItsAmountDoNotCount) {
    ItemTables tables;
    QelAdRewardsData row;
    row.Populate({{"Rewards", "HardCurrency : 5 , Tape"}});
    EXPECT_THAT(DescribeRewards(row.Rewards), testing::ElementsAre("HardCurrency:5", "Tape:1"));
}

TEST(AdvertVideoRewardTest, AnUnknownItemIsNoBagToken) {
    const ItemTables tables;
    MiscParams::Instance().LoadText(R"([{"Parameter": "AdvertVideoReward", "Value": "Nonsense:1"}])");
    const LogCapture log;
    EXPECT_EQ(GRAdsManager().GetRewardBagToken(), "");
}

TEST_F(GRAdsManagerTest, OnlyAVideoThatWasWatchedToItsEndPaysAndCounts) {
    const int before = GetDiamonds();
    network->result = View::Result::LeftEarly;
    EXPECT_EQ(Watch("Store"), Outcome::Failed);
    Play("wait exists \"text:Left early\" \n tap text:OK \n wait gone \"text:Left early\"");
    EXPECT_EQ(GetDiamonds(), before);
    EXPECT_EQ(GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime("Store"), 0);

    network->result = View::Result::Watched;
    EXPECT_EQ(Watch("Store"), Outcome::Done);
    EXPECT_EQ(GetDiamonds(), before + 5);
    EXPECT_GT(GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime("Store"), 0);
    EXPECT_EQ(Watch("Store"), Outcome::Failed) << "it is too early for another one";
    EXPECT_EQ(network->shown, 2);
}

TEST_F(GRAdsManagerTest, TheFirstVideoAsksForConsentAndWhoDeclinesIsOfferedNone) {
    Preferences::DeleteKey("AdsConsent");
    GRAdsManager& adverts = *GRAdsManager::Instance();
    network->hasVideos = false;
    EXPECT_TRUE(adverts.IsRewardedVideoAvailable("Store")) << "the network is not asked before the player";
    std::optional<Outcome> answer;
    adverts.ShowRewardedVideo("Store", Completion([&](Outcome outcome) { answer = outcome; }));
    Play("tap frontEnd_adsConsent/Decline \n wait gone frontEnd_adsConsent");
    EXPECT_EQ(answer, Outcome::Failed);
    EXPECT_EQ(network->shown, 0);
    EXPECT_FALSE(adverts.IsAdvertPlacementActive("Store") || adverts.IsRewardedVideoAvailable("Store"));
}

TEST_F(GRAdsManagerTest, EachKindOfAdvertHasItsOwnGate) {
    GameSegmentationManager::Instance().SetFeatureGates({"gate_interstitial_ads", "!gate_video_ads"}, true);
    GRAdsManager& adverts = *GRAdsManager::Instance();
    EXPECT_TRUE(adverts.IsAdvertPlacementActive("Interstitial"));
    EXPECT_FALSE(adverts.IsAdvertPlacementActive("Store"));
    EXPECT_FALSE(adverts.IsRewardedVideoAvailable("Store") || adverts.IsVideoExpectedToLoad());
    EXPECT_EQ(Watch("Store"), Outcome::Failed);
    EXPECT_EQ(network->shown, 0);
}

TEST_F(GRAdsManagerTest, AnOddNumberOfTheLastFilmStillLeadsToOne) {
    AdvertCounters& adverts = GRPlayerData::Current().Adverts;
    adverts.AdsTheaterExpirationTime = QZUtils::EpochTime() + 3600;
    for (const int number : {-1, std::numeric_limits<int>::max()}) {
        adverts.AdsTheaterLastWatchedIndex = number;
        EXPECT_THAT(GRAdsManager::Instance()->GetActiveTheaterPlacement(), testing::Not(testing::IsEmpty()));
    }
}

TEST_F(GRAdsManagerTest, AVideoWaitsUntilThatOfAnotherPlacementHasLoaded) {
    QelAdNetworkAdsDataManager::Instance().LoadText(
        R"([{"Platform": "Android", "PlacementLocation": "Home", "AdUnitID": "A"},
            {"Platform": "Android", "PlacementLocation": "Store", "AdUnitID": "B"}])");
    GRAdsManager& adverts = *GRAdsManager::Instance();
    adverts.adsProvider = adverts.GetObject().GetComponent<HouseAds>();
    adverts.LoadRewardedVideo("Home");
    EXPECT_TRUE(adverts.IsVideoLoading());
    EXPECT_EQ(Watch("Store"), Outcome::Done);
}

TEST_F(GRAdsManagerTest, WithoutAVideoThePlayerIsToldSo) {
    network->hasVideos = false;
    EXPECT_EQ(Watch("Store"), Outcome::Failed);
    Play("wait exists \"text:The film tore\"");
    EXPECT_FALSE(GRAdsManager::Instance()->IsVideoExpectedToLoad());
}

TEST_F(GRAdsManagerTest, ARewardOutlivesTheServerAndTheGame) {
    const int before = GetDiamonds();
    Play("server kill");
    EXPECT_EQ(Watch("Store"), Outcome::Failed);
    Play("wait exists \"text:On its way: Diamonds\" \n tap text:OK \n wait gone \"text:On its way: Diamonds\"");
    EXPECT_EQ(Watch("Carousel"), Outcome::Failed) << "one reward at a time";
    EXPECT_EQ(network->shown, 1);

    Play("server start");
    EXPECT_TRUE(RunUntil([&] { return GetDiamonds() == before + 5; }, 40));
}

TEST_F(GRAdsManagerTest, AVideoBeforeALevelFillsThePowerOnce) {
    GRAdsManager& adverts = *GRAdsManager::Instance();
    EXPECT_FALSE(adverts.TakePowerBonus());
    EXPECT_EQ(Watch("PreBattle"), Outcome::Done);
    EXPECT_TRUE(adverts.HasPendingBonus());
    EXPECT_TRUE(adverts.TakePowerBonus());
    EXPECT_FALSE(adverts.TakePowerBonus());
}

}  // namespace
