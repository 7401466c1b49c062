#include "mail/rules/ReminderQueue.h"

#include <algorithm>

std::vector<Reminder> ReminderQueue::ThinOut(std::vector<Reminder> reminders) {
    std::ranges::sort(reminders);
    if (reminders.size() > LOCAL_NOTIFICATION_COUNT_LIMIT) reminders.resize(LOCAL_NOTIFICATION_COUNT_LIMIT);
    std::vector<Reminder> kept;
    for (Reminder& reminder : reminders) {
        if (kept.empty() ||
            reminder.secondsFromNow - kept.back().secondsFromNow >= MINIMUM_SECONDS_BETWEEN_NOTIFICATIONS)
            kept.push_back(std::move(reminder));
    }
    return kept;
}
