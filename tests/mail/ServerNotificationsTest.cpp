#include "mail/notifications/ServerNotifications.h"

#include "frontend/home/MainMenuController.h"
#include "net/api/YKMultiplayer.h"
#include "support/LaunchTest.h"

namespace {

struct ReplyCounter : Component {
    void OnCreate() override {
        const auto count = [this](const YKMessageResponse&) { ++replies; };
        YKMultiplayer::Instance()->OnMessage(NotificationsMessage::type).Connect(this, count);
    }

    int replies = 0;
};

using ServerNotificationsTest = LaunchTest;

TEST_F(ServerNotificationsTest, HomeTellsEachNewsOnceAndTheServerHearsOfIt) {
    Launch();
    AwaitArrival();
    const Ref<ReplyCounter> counter = SceneObject::Create("Counter")->AddComponent<ReplyCounter>();
    Build(R"({"children": [{"use": "frontend/bars"}, {"class": "MainMenuController"}]})");
    Play("wait at-home \n wait answered");
    EXPECT_EQ(std::exchange(counter->replies, 0), 1) << "Home has asked.";

    const JsonValue news = R"([2060, 0, {
        "user_notifies": [
            {"notify_id": "MilestoneReward", "id": "2", "ts": 20, "tourney": "T", "fame_req": 500},
            {"notify_id": "RBELeaderboardReward", "id": "3", "ts": 25, "event_id": "Unheard"},
            {"notify_id": "LeaderboardReward", "id": "4", "ts": 26, "tourney": "T", "league": "Unheard", "rank": 2},
            7, {"notify_id": "Unheard"}, {"notify_id": "GeneralReward", "ts": {}},
            {"notify_id": "LeagueChange", "id": "1", "ts": 10, "tourney": "T", "league": "League_Steel", "prev_league": "League_Bronze",
             "promoted": 1}],
        "broadcasts": [
            {"notify_id": "NewTournament", "ts": 30, "tourney": "Tournament_Nap-2030-03-07", "season": "S", "quest": "Q",
             "start": "2030-03-07 9:00:00", "end": "2030-03-09 9:00:00"}]}])";
    YKMultiplayer::Instance()->UpdateMessagesHandler(news);
    Play("wait text Modal contains \"the league Steel\" \n wait answered");
    EXPECT_EQ(std::exchange(counter->replies, 0), 2) << "The change of league needs no answer from the player.";
    Play("tap Modal/text:OK \n wait text Modal contains 500 \n tap Modal/text:OK");
    Play("wait text Modal contains \"Live events: the points are counted, and this is\" \n tap Modal/text:OK");
    Play("wait text Modal contains \"Tournament: the points are counted\" \n tap Modal/text:OK");
    Play("wait text Modal contains \"The Grand Nap has begun\" \n wait answered");
    EXPECT_EQ(counter->replies, 3);
    Play("tap Modal/text:OK \n wait gone Modal");

    YKMultiplayer::Instance()->UpdateMessagesHandler(news);
    Play("wait 1 \n expect gone Modal");
}

}  // namespace
