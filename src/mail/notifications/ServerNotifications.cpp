#include "mail/notifications/ServerNotifications.h"

#include "core/time/ServerClock.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/storage/Preferences.h"
#include "net/api/MessageHandlers.h"
#include "profile/account/OfPlayer.h"
#include "ui/framework/popups/SimplePopupController.h"

GAME_FEATURE(ServerNotifications);

namespace {

std::map<NotifyType, std::string (*)(const GRNotification&)>& GetDescriptions() {
    static std::map<NotifyType, std::string (*)(const GRNotification&)> descriptions;
    return descriptions;
}

void OnNotifications(const NotificationsMessage& message) {
    if (const Ref<ServerNotifications> notifications = ServerNotifications::Instance()) notifications->Receive(message);
}
MESSAGE_HANDLER(OnNotifications);

void Acknowledge(const std::string& id) {
    MakeOp(AcknowledgeNotificationsRequest{{id}})->ExecuteQuietly();
}

/// The server announces to everybody at once, so only the device knows what each of its players has read.
bool IsNewAnnouncement(const GRNotification& notification) {
    const std::string readKey = OfPlayer("lastAnnouncementTime");
    const auto newestRead = ParseNumber<int64_t>(Preferences::GetString(readKey)).value_or(0);
    // One from a clock that was ahead would silence all others until then.
    if (notification.ts <= newestRead && newestRead <= QZUtils::EpochTimeMillis()) return false;
    Preferences::SetString(readKey, std::to_string(notification.ts));
    return true;
}

void Tell(const GRNotification& notification) {
    const std::string text = ServerNotifications::Describe(notification);
    if (text.empty()) return;
    PopupButtonCallback closed;
    if (notification.GetCategory() == GRNotifyCategory::UserNotificationManualAck)
        closed = [id = notification.id] { Acknowledge(id); };
    SimplePopupController::Instance()->ShowMessage("!!MAIL_NEWS", text, closed);
}

}  // namespace

std::shared_ptr<QZServerOp> ServerNotifications::Fetch() {
    return MakeOp(GetNotificationsRequest());
}

void ServerNotifications::Receive(const NotificationsMessage& message) {
    std::vector<GRNotification> news = TakeNew(message.userNotifies);
    std::ranges::move(TakeNew(message.broadcasts), std::back_inserter(news));
    std::ranges::stable_sort(news, {}, &GRNotification::ts);
    for (const GRNotification& notification : news) {
        const GRNotifyCategory category = notification.GetCategory();
        if (category == GRNotifyCategory::Announcement && !IsNewAnnouncement(notification)) continue;
        if (category == GRNotifyCategory::UserNotificationAutoAck) Acknowledge(notification.id);
        Tell(notification);
    }
}

std::vector<GRNotification> ServerNotifications::TakeNew(const JsonArray& notifications) {
    std::vector<GRNotification> taken;
    for (const JsonValue& entry : notifications) {
        const auto notification = entry.is_object() ? GRNotification::Parse(entry.get_object()) : std::nullopt;
        if (!notification) Log::Warning("A notification cannot be read: {}", WriteJson(entry));
        // An announcement may have no id.
        if (notification && (notification->id.empty() || knownIds.insert(notification->id).second))
            taken.push_back(*notification);
    }
    return taken;
}

std::string ServerNotifications::Describe(const GRNotification& notification) {
    const auto found = GetDescriptions().find(notification.notifyType);
    return found == GetDescriptions().end() ? "" : found->second(notification);
}

bool ServerNotifications::Register(NotifyType type, std::string (*describe)(const GRNotification& news)) {
    return GetDescriptions().emplace(type, describe).second;
}
