#include "core/language/Language.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "mail/MailManager.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "profile/PlayerLoader.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

namespace {

class EventScreensTest : WantedDemoTables, public OnlineTest {
protected:
    EventScreensTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        for (const char* node : {R"({"use": "audio/Sound"})", R"({"use": "ui/services"})", ProfileTest::managers})
            Build(node);
        LogIn();
        Finish(loader.Run());
    }

    /// Does what the server's list of events would, with this one running for another hour.
    RBEEventPtr ReceiveEvent(const std::function<void(JsonObject&)>& change = {}) {
        JsonObject row = RBEEventDataManager::Instance().GetData("Event_Spotlight")->columns;
        row["EndTime"] = QZUtils::ToIsoText(QZUtils::ServerTimeUtc() + std::chrono::hours(1));
        if (change) change(row);
        events->ParseRBEEvents({{row}});
        return events->FindEvent("Event_Spotlight");
    }

    PlayerLoader loader;
    Ref<RBEManager> events = screen->AddComponent<RBEManager>();
};

TEST_F(EventScreensTest, AnEventMayHaveNothingButALeaderboard) {
    RBESegmentDataManager::Instance().LoadText(
        R"([{"SegmentGroup": "Event", "SegmentsID": "All", "Leaderboard": "Event"}])");
    EventScreens::OpenSimple(ReceiveEvent());
    Play("wait reachable frontEnd_rbe_simple_event/Details \n expect gone currentScoreText");
    Play("tap frontEnd_rbe_simple_event/Details \n wait exists standings/MySelfGroup");
}

TEST_F(EventScreensTest, AFinishedBonusObjectiveMakesWayForTheNextOneBeforeThePlayersEyes) {
    const RBEEventPtr event = ReceiveEvent();
    EventProgressRecord progress{.eventID = event->ID, .bonusPoints = {{"BonusRed", 50}}};
    events->ParseRBEProgress({progress});
    progress.score = 15;
    progress.bonusPoints = {{"BonusBelts", 0}};
    progress.bonusCompletions = {{"BonusRed", 1}};
    events->ParseRBEProgress({progress});
    EventScreens::OpenDetails(EventScreens::Mode::RBE, {event});
    Play("wait exists \"scoring/text:Clear 80 fists\" \n wait exists flyingScore");
    Play("wait gone \"scoring/text:Clear 80 fists\" \n wait exists \"scoring/text:Set off 10 title belts\"");
}

TEST_F(EventScreensTest, TheMilestoneToAimForStandsOutAmongAll) {
    const RBEEventPtr event = ReceiveEvent();
    UIManager::Instance()->QueuePush("frontEnd_rbe_rewards",
                                     ScreenInfo().Add("Event", event).Add("PanelMode", EventScreens::Panel::Milestone));
    Play("wait exists frontEnd_rbe_rewards/focusFrame");
}

TEST_F(EventScreensTest, APopupWhoseRewardWaitsClosesOnlyWithThat) {
    const RBEEventPtr event = ReceiveEvent();
    events->ParseRBEProgress({{.eventID = event->ID, .score = 40, .claimableMilestones = {1001}}});
    EventScreens::OpenSimple(event);
    Play("wait reachable Claim \n expect gone buttonClose \n key Back \n wait 1 \n expect reachable Claim");
    Play("tap Claim \n wait gone frontEnd_rbe_simple_event");
}

TEST_F(EventScreensTest, TheRowOfItsCardGivesAnEventItsTileInTheMailbox) {
    screen->AddComponent<MailManager>();
    EventCarouselDataManager::Instance().LoadText(
        R"([{"ID": "Spotlight", "MiniPrefabTemplate": "rbe_event_list_tile", "TexturesForMiniPrefab": "/RBE/potluck"}])");
    GRPlayerData::Current().currentLevel = 6;
    ReceiveEvent();
    UIManager::Instance()->QueuePush("frontEnd_mail_main");
    Play("wait exists list/rbe_event_list_tile \n expect gone frontEnd_mail_event_tile");
}

}  // namespace
