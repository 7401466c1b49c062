#pragma once

#include "core/time/DateTime.h"
#include "engine/base/EnumNames.h"

/// The members are spelled as the tables spell them.
enum class Recurrence { secondly, minutely, hourly, daily, weekly, monthly, yearly };
ENUM_NAMES(Recurrence, secondly, minutely, hourly, daily, weekly, monthly, yearly);

namespace QZUtils {
/// None for an absent key and for a text that names no period.
std::optional<Recurrence> LoadRecurrence(const JsonObject& object, std::string_view key);
}  // namespace QZUtils

/// Both ends belong to it.
struct TimeWindow {
    DateTime start;
    std::optional<DateTime> end;

    bool operator==(const TimeWindow&) const = default;
};

/// When a live event is open: once, from `startTime` to `endTime`, or for `durationInHours` in every period.
/// A repeating schedule has at most `maxWindows` windows.
struct RecurrentSchedule {
    static constexpr int maxWindows = 10'000;

    DateTime startTime;
    float durationInHours = 0;
    std::optional<Recurrence> recurrence;
    std::optional<DateTime> endTime;

    /// The window in which `time` lies.
    std::optional<TimeWindow> InRecurrentTimeWindow(DateTime time) const;
    /// The window that opens next after `time`. It may begin after `endTime`.
    std::optional<TimeWindow> GetNextRecurrentTimeWindow(DateTime time) const;
};
