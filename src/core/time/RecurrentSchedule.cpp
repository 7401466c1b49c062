/*
 * Finds the window of a live event that is open at a given time, or the one that opens next. Both
 * queries answer a one-time schedule from its two ends. For a repeating one they share a walk that
 * starts at `startTime` and goes on period by period to the first window not yet closed; each then
 * checks whether that window has already opened.
 */
#include "core/time/RecurrentSchedule.h"

#include <cmath>

#include "core/json/EnumReaders.h"

using namespace std::chrono;

namespace {

/// A day that the month lacks becomes its last one.
DateTime AddMonths(DateTime time, int count) {
    const sys_days day = floor<days>(time);
    year_month_day date = year_month_day(day) + months(count);
    // 31 January 2020 plus a month is 29 February. The walk builds each start on the one before,
    // so the following window opens on 29 March.
    if (!date.ok()) date = date.year() / date.month() / last;
    return sys_days(date) + (time - day);
}

DateTime AddPeriod(DateTime time, Recurrence period) {
    switch (period) {
    case Recurrence::secondly: return time + seconds(1);
    case Recurrence::minutely: return time + minutes(1);
    case Recurrence::hourly: return time + hours(1);
    case Recurrence::daily: return time + days(1);
    case Recurrence::weekly: return time + weeks(1);
    case Recurrence::monthly: return AddMonths(time, 1);
    case Recurrence::yearly: return AddMonths(time, 12);
    }
    return time;
}

TimeWindow MakeWindow(const RecurrentSchedule& schedule, DateTime start) {
    // The hours are a float, so the length is rounded to whole milliseconds: 1.5 gives 5,400,000.
    return {start, start + round<TimeSpan>(duration<double, hours::period>(schedule.durationInHours))};
}

/// The first window of a repeating schedule that has not closed before `time`. A schedule that has ended keeps the
/// windows that opened up to its end.
std::optional<TimeWindow> FindUnclosedWindow(const RecurrentSchedule& schedule, DateTime time) {
    const bool hasEnded = schedule.endTime && time > *schedule.endTime;
    DateTime start = schedule.startTime;
    // The limit bounds the work for short periods and old starts. A schedule that repeats every
    // second runs out after 10,000 seconds, and later times find nothing.
    for (int count = 0; count < RecurrentSchedule::maxWindows; ++count) {
        // Only the opening is held against the end. If the schedule ends at 12:00, a window from
        // 11:00 to 14:00 is still found at 13:00.
        if (hasEnded && start > *schedule.endTime) break;
        const TimeWindow window = MakeWindow(schedule, start);
        if (time <= *window.end) return window;
        start = AddPeriod(start, *schedule.recurrence);
    }
    return std::nullopt;
}

}  // namespace

std::optional<Recurrence> QZUtils::LoadRecurrence(const JsonObject& object, std::string_view key) {
    return TryParseEnum<Recurrence>(LoadString(object, key, ""));
}

std::optional<TimeWindow> RecurrentSchedule::InRecurrentTimeWindow(DateTime time) const {
    if (!recurrence) {
        if (time < startTime || (endTime && time > *endTime)) return std::nullopt;
        return TimeWindow{startTime, endTime};
    }
    const std::optional<TimeWindow> window = FindUnclosedWindow(*this, time);
    // The window found may still lie ahead, when `time` falls before the start or into a gap.
    return window && window->start <= time ? window : std::nullopt;
}

std::optional<TimeWindow> RecurrentSchedule::GetNextRecurrentTimeWindow(DateTime time) const {
    if (!recurrence) {
        if (time >= startTime) return std::nullopt;
        return TimeWindow{startTime, endTime};
    }
    const std::optional<TimeWindow> window = FindUnclosedWindow(*this, time);
    // A window that has not opened yet is itself the next one. Otherwise `time` lies in it, and
    // the next begins one period later.
    if (!window || time < window->start) return window;
    return MakeWindow(*this, AddPeriod(window->start, *recurrence));
}
