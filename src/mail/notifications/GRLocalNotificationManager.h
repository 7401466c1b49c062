#pragma once

#include "mail/notifications/IReminders.h"
#include "mail/rules/ReminderQueue.h"
#include "net/features/GameFeature.h"

enum class DisableNotificationType;

/// Decides what the player is reminded of when he leaves the game, by what he has going on and by his settings, and
/// hands it to the device.
class GRLocalNotificationManager : public GameFeature, public IReminders {
public:
    static Ref<GRLocalNotificationManager> Instance() { return GameFeatureManager::Find<GRLocalNotificationManager>(); }
    std::string_view GetFeatureId() const override { return "reminders"; }

    void ScheduleLocalNotifications() override;
    void CancelLocalNotifications() override;
    const std::vector<Reminder>& GetScheduled() const { return scheduled; }

private:
    /// Does nothing for a moment that has passed, or for a kind that the player has switched off.
    void Add(int64_t secondsFromNow, DisableNotificationType type, std::string_view text);
    void AddEvents();
    void AddWinStreaks();
    void AddSupplies();
    void AddNewLevels();
    void AddOffers();
    void AddAbsence();

    std::vector<Reminder> scheduled;
};
