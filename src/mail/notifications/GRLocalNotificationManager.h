#pragma once

#include "mail/notifications/IReminders.h"
#include "mail/rules/ReminderQueue.h"
#include "net/features/GameFeature.h"

/// Collects what the features would remind the player of when he leaves the game, and hands it to the device.
class GRLocalNotificationManager : public GameFeature, public IReminders {
public:
    static Ref<GRLocalNotificationManager> Instance() { return GameFeatureManager::Find<GRLocalNotificationManager>(); }
    std::string_view GetFeatureId() const override { return "reminders"; }

    void ScheduleLocalNotifications() override;
    void CancelLocalNotifications() override;
    void Add(int64_t secondsFromNow, DisableNotificationType kind, std::string_view text) override;
    const std::vector<Reminder>& GetScheduled() const { return scheduled; }

private:
    std::vector<Reminder> scheduled;
};
