#include "core/language/Language.h"
#include "core/params/MiscParams.h"
#include "engine/storage/Preferences.h"
#include "loot/gacha/GachaManager.h"
#include "loot/rules/RewardRecords.h"
#include "net/api/YKMultiplayer.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;

struct UnfinishedFlow : Component, ITutorial {
    bool IsFTUEComplete() const override { return false; }
};

/// The screens without a server. The player has nothing.
class GachaScreensTest : public ProfileTest {
protected:
    GachaScreensTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Preferences::DeleteAll();
        Build(R"({"use": "audio/Sound"})");
        Build(R"({"use": "ui/services"})");
        Build(R"({"use": "frontend/bars"})");
    }

    void OpenEvent(const std::string& eventId, const GachaDetailInfo& info = {}) {
        GachaManager::Instance()->GachaInfo = {info};
        GachaManager::Instance()->GachaInfo[0].ID = eventId;
        GachaManager::Instance()->OpenGachaDetailMenu(eventId);
    }
};

TEST_F(GachaScreensTest, ANewSuperstarIsRevealedBeforeHisDuplicates) {
    const auto arrange = [](std::initializer_list<std::pair<const char*, PosterUsageType>> rewards) {
        std::vector<RewardEntry> list;
        for (const auto& [id, usage] : rewards) list.emplace_back(id, 1, RewardOrigin{.posterUsage = usage});
        GachaManager::ArrangeRewardOrder(list);
        std::vector<std::string> order;
        for (const RewardEntry& reward : list)
            order.push_back(reward.GetItemID() + (reward.ItemRewarded.PosterUsage == PosterUsageType::New ? "!" : ""));
        return order;
    };
    using enum PosterUsageType;
    EXPECT_THAT(arrange({{"Poster_oma", Dupe}, {"HealthPack", None}, {"Poster_oma", New}, {"Poster_owl", New}}),
                ElementsAre("Poster_oma!", "Poster_oma", "HealthPack", "Poster_owl!"));
}

TEST_F(GachaScreensTest, AListBeginsWithTheRarestPosters) {
    const std::vector<RewardEntry> rewards{{"Weapon_Chair_1", 1}, {"SoftCurrency", 9}, {"Skin_owl_Gala", 1},
                                           {"Shard_owl", 5},      {"Poster_comet", 1}, {"HardCurrency", 1},
                                           {"Poster_owl", 1},     {"Poster_oma", 1},   {"Skin_comet_Gala", 1}};
    std::vector<std::string> order;
    for (const RewardEntry& reward : GachaManager::GetSortedList(rewards)) order.push_back(reward.GetItemID());
    EXPECT_THAT(order, ElementsAre("Poster_owl", "Poster_comet", "Poster_oma", "Skin_owl_Gala", "Skin_comet_Gala",
                                   "HardCurrency", "SoftCurrency", "Shard_owl"));
}

TEST_F(GachaScreensTest, ALimitedEventIsNewUntilItsScreenWasOpenedInThisRun) {
    GachaEventData event = *GachaEventDataManager::Instance().GetData("MidnightMatinee");
    event.HideTimer = false;
    EXPECT_TRUE(GachaManager::IsNewToPlayer({&event, true, true}));
    EXPECT_FALSE(GachaManager::IsNewToPlayer({&event, true, false}));
    OpenEvent("MidnightMatinee");
    EXPECT_FALSE(GachaManager::IsNewToPlayer({&event, true, true}));
    event.FirstRun.start = QZUtils::EpochToDateTime(now + 60);
    EXPECT_TRUE(GachaManager::IsNewToPlayer({&event, false, true}));
}

TEST_F(GachaScreensTest, AnEventMayEndWhileThePlayerLooksAtIt) {
    GachaEventData event = *GachaEventDataManager::Instance().GetData("MidnightMatinee");
    event.RepeatsWeekly = false;
    event.FirstRun = {QZUtils::EpochToDateTime(now - 60), QZUtils::EpochToDateTime(now + 60)};
    UIManager::Instance()->QueuePush("frontEnd_gacha_details",
                                     ScreenInfo().Add("eventStatus", GachaEventStatus{&event, true, true}));
    Play("wait text countdown 1m");
    now += 61;
    Play(R"(wait gone countdown
            tap pullButtons[0]
            wait exists "text:This box has been cleared away.")");
}

TEST_F(GachaScreensTest, AMachineWithAnUnknownPanelHasTheUsualOne) {
    const LogCapture log;
    const_cast<GachaEventData*>(GachaEventDataManager::Instance().GetData("DailyGacha"))->PanelTemplate = "nowhere";
    UIManager::Instance()->QueuePush("frontEnd_gacha_main");
    Play("wait reachable list/DailyGacha");
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("DailyGacha")));
}

TEST_F(GachaScreensTest, BonusItemsTakeTurnsUntilATapSpreadsThemForAMoment) {
    OpenEvent("PremiumGacha",
              {.isAvailable = true, .rewardList = {{"HardCurrency", 50}, {"NoSuchItem", 1}, {"HealthPack", 3}}});
    Play("wait exists BonusItem/text:x50 \n expect gone BonusItem/text:x3");
    Play("wait exists BonusItem/text:x3 \n expect gone BonusItem/text:x50 \n wait exists BonusItem/text:x50");
    Play("tap bonusButton \n wait gone bonusButton");
    Play("expect exists BonusItem/text:x3 \n expect exists BonusItem/text:x50");
    Play("wait exists bonusButton \n expect gone BonusItem[1]");
}

TEST_F(GachaScreensTest, APullThatIsToldTwiceHasItsPrizesOnceButTwoAlikeAreTwo) {
    const std::string prize = WriteJson(RewardRecords::Write(RewardEntry("HealthPack", 1)));
    const YKMessageResponse pull = YKMessageResponse::Of(GachaOpenedMessage{.rewards = {prize, prize}});
    YKMultiplayer::Instance()->UpdateMessagesHandler(Envelope::WriteMessages(std::vector(2, pull)));
    EXPECT_EQ(GachaManager::Instance()->RewardEntries.size(), 2u);
}

TEST_F(GachaScreensTest, TheTutorialsPullNeverReachesTheServer) {
    screen->AddComponent<UnfinishedFlow>();
    Give("HardCurrency", 50);
    OpenEvent("GachaBase_Premium_00");
    Play("tap pullButtons[0] \n frames 3");
    const PosterData* recruit = PosterDataManager::Instance().GetPosterByWrestlerID(MiscParams::FtueCharacter2());
    EXPECT_EQ(inventory.GetPosterCount(recruit), 1);
    EXPECT_EQ(inventory.HardCurrency(), 10);
    EXPECT_FALSE(YKMultiplayer::Instance()->HasPendingRequests());
}

}  // namespace
