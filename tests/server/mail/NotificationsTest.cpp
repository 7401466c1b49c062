#include "server/mail/Notifications.h"

#include "net/protocol/NotificationRecords.h"
#include "server/HandlerTest.h"

namespace {

class NotificationsTest : public HandlerTest {
protected:
    void PostTo(const std::string& playerId, int fame) {
        AsHandler([&](Call& call) {
            Notifications::Post(call, playerId,
                                {.notifyType = NotifyType::MilestoneReward, .tournamentId = "T", .fameRequired = fame});
        });
    }

    static std::vector<int> GetFames(const NotificationsMessage& message) {
        std::vector<int> fames;
        for (const JsonValue& notification : message.userNotifies)
            fames.push_back(GRNotification::Parse(notification.as_object()).value().fameRequired);
        return fames;
    }
};

TEST_F(NotificationsTest, ANotificationStaysUntilItsPlayerHasAcknowledgedIt) {
    PostTo(player.id, 10);
    PostTo(player.id, 20);
    PostTo("another", 30);
    const NotificationsMessage waiting = Ask(GetNotificationsRequest());
    EXPECT_THAT(GetFames(waiting), testing::ElementsAre(10, 20));
    const std::string firstId = GRNotification::Parse(waiting.userNotifies[0].as_object())->id;
    EXPECT_THAT(GetFames(Ask(AcknowledgeNotificationsRequest{{firstId, "unheard"}})), testing::ElementsAre(20));

    PostTo(player.id, 40);
    EXPECT_THAT(GetFames(Ask(AcknowledgeNotificationsRequest{{firstId}})), testing::ElementsAre(20, 40))
        << "A new one has an id of its own.";
}

}  // namespace
