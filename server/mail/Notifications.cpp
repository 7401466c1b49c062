#include "server/mail/Notifications.h"

#include "core/json/FieldReaders.h"
#include "core/time/ServerClock.h"
#include "net/protocol/NotificationRecords.h"
#include "server/frame/Handlers.h"
#include "server/pvp/PlayerTournament.h"

namespace {

struct StoredNotifications {
    static constexpr std::string_view stateKey = "notifications";
    JsonArray waiting;
    int postedCount = 0;

    void Describe(WireFields& f) {
        f("waiting", waiting);
        f("posted", postedCount);
    }
};

NotificationsMessage GetNotifications(Call& call, const GetNotificationsRequest&) {
    NotificationsMessage message{.userNotifies = call.State<StoredNotifications>().waiting};
    if (const std::optional<GRNotification> news = PlayerTournament::FindNews(call))
        message.broadcasts.push_back(news->ToJson());
    return message;
}
HANDLER(GetNotifications);

NotificationsMessage AcknowledgeNotifications(Call& call, const AcknowledgeNotificationsRequest& request) {
    JsonArray& waiting = call.State<StoredNotifications>().waiting;
    const auto isAcknowledged = [&](const JsonValue& notification) {
        return std::ranges::count(request.ids, QZUtils::LoadString(notification.as_object(), "id", "")) > 0;
    };
    waiting.erase(std::remove_if(waiting.begin(), waiting.end(), isAcknowledged), waiting.end());
    return {.userNotifies = waiting};
}
HANDLER(AcknowledgeNotifications);

}  // namespace

void Notifications::Post(Call& call, const std::string& playerId, GRNotification notification) {
    StoredNotifications& stored = call.State<StoredNotifications>(playerId);
    notification.id = std::to_string(++stored.postedCount);
    notification.ts = QZUtils::EpochTimeMillis();
    stored.waiting.push_back(notification.ToJson());
}
