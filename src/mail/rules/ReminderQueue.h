#pragma once

#include <string>
#include <vector>

/// A few words that reach the player while the game is in the background.
struct Reminder {
    int64_t secondsFromNow = 0;
    std::string message;

    auto operator<=>(const Reminder&) const = default;
};

namespace ReminderQueue {

/// The system takes no more at once.
inline constexpr size_t LOCAL_NOTIFICATION_COUNT_LIMIT = 64;
inline constexpr int64_t MINIMUM_SECONDS_BETWEEN_NOTIFICATIONS = 302;

/// Returns the reminders in their order, without those that would follow another too soon.
std::vector<Reminder> ThinOut(std::vector<Reminder> reminders);

}  // namespace ReminderQueue
