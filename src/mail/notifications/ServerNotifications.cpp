#include "mail/notifications/ServerNotifications.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"
#include "engine/storage/Preferences.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/pvp/IPvp.h"
#include "net/api/MessageHandlers.h"
#include "ui/framework/popups/SimplePopupController.h"

GAME_FEATURE(ServerNotifications);

namespace {

using enum NotifyType;

void OnNotifications(const NotificationsMessage& message) {
    if (const Ref<ServerNotifications> notifications = ServerNotifications::Instance()) notifications->Receive(message);
}
MESSAGE_HANDLER(OnNotifications);

void Acknowledge(const std::string& id) {
    MakeOp(AcknowledgeNotificationsRequest{{id}})->ExecuteQuietly();
}

/// The server announces to everybody at once, so only the device knows what its player has read.
bool IsNewAnnouncement(const GRNotification& notification) {
    constexpr std::string_view readKey = "lastAnnouncementTime";
    if (notification.ts <= ParseNumber<int64_t>(Preferences::GetString(readKey)).value_or(0)) return false;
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
    const IPvp& tournaments = Neighbour<IPvp>();
    const std::string league = tournaments.FindLeagueName(notification.leagueId);
    const RBEEventData* event = RBEEventDataManager::Instance().GetData(notification.eventId, AllowNull);
    const std::string eventName = event ? QelLocalization::Get(event->EventName) : "";
    switch (notification.notifyType) {
    case NewTournament: return QelLocalization::Get("!!MAIL_NEW_TOURNAMENT_BODY");
    case LeaderboardReward:
        return FillText("!!MAIL_REWARD_BODY_RANK_R6", {{"League", league}, {"Rank", notification.myRank}});
    case MilestoneReward: return FillText("!!MAIL_REWARD_BODY_MILESTONE", {{"Fame", notification.fameRequired}});
    case RBELeaderboardReward:
        return FillText("!!MAIL_RBE_REWARD_LEADERBOARD_BODY", {{"Event", eventName}, {"Rank", notification.myRank}});
    case RBEMilestoneReward:
        return FillText("!!MAIL_RBE_REWARD_MILESTONE_BODY",
                        {{"Event", eventName}, {"Points", notification.pointsRequired}});
    case LeagueChange:
        return FillText(notification.isPromoted ? "!!MAIL_REWARD_BODY_LEAGUECHANGE_PROMOTE"
                                                : "!!MAIL_REWARD_BODY_LEAGUECHANGE_DEMOTE",
                        {{"League", league}, {"League_Pre", tournaments.FindLeagueName(notification.prevLeagueId)}});
    default: return {};
    }
}
