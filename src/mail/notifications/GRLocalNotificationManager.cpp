#include "mail/notifications/GRLocalNotificationManager.h"

#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/ILocalNotifications.h"
#include "ui/framework/screens/ITutorial.h"

GAME_FEATURE(GRLocalNotificationManager);

namespace {

void RemindOfAbsence(IReminders& reminders) {
    const std::pair<int, const char*> texts[] = {{MiscParams::InactiveTime_1(), "!!LOCAL_PUSH_INACTIVE_1"},
                                                 {MiscParams::InactiveTime_2(), "!!LOCAL_PUSH_INACTIVE_2"},
                                                 {MiscParams::InactiveTime_3(), "!!LOCAL_PUSH_INACTIVE_3"},
                                                 {MiscParams::InactiveTime_4(), "!!LOCAL_PUSH_INACTIVE_4"}};
    for (const auto& [minutes, text] : texts)
        reminders.Add(int64_t{60} * minutes, DisableNotificationType::Inactive, text);
}
REMINDERS(RemindOfAbsence);

}  // namespace

void GRLocalNotificationManager::ScheduleLocalNotifications() {
    CancelLocalNotifications();
    if (!Neighbour<ITutorial>().IsFTUEComplete() || !GRPlayerData::Current().Settings.LocalNotificationsEnabled) return;
    for (const Source remind : GetSources()) Guarded(this, "Collecting reminders", [&] { remind(*this); });
    scheduled = ReminderQueue::ThinOut(std::move(scheduled));
    for (const Reminder& reminder : scheduled)
        Neighbour<ILocalNotifications>().ScheduleNotification(reminder.message, reminder.secondsFromNow);
}

void GRLocalNotificationManager::CancelLocalNotifications() {
    scheduled.clear();
    Neighbour<ILocalNotifications>().CancelAllNotifications();
}

void GRLocalNotificationManager::Add(int64_t secondsFromNow, DisableNotificationType kind, std::string_view text) {
    if (secondsFromNow <= 0 || GRPlayerData::Current().Settings.disableNotifications.contains(kind)) return;
    scheduled.push_back({secondsFromNow, QelLocalization::Get(text)});
}
