#include "modes/pve/rules/LeagueSchedule.h"

#include <algorithm>
#include <array>

#include "core/json/TextValues.h"
#include "core/util/Strings.h"

using namespace std::chrono;

namespace {

/// Takes a name or a number, with Sunday as 0.
std::optional<int> ReadWeekday(std::string_view text) {
    constexpr std::array<std::string_view, 7> names = {"sunday",   "monday", "tuesday", "wednesday",
                                                       "thursday", "friday", "saturday"};
    const auto named = std::ranges::find(names, ToLower(text));
    if (named != names.end()) return static_cast<int>(named - names.begin());
    const std::optional<int> number = QZUtils::TryParseInvariant<int>(text);
    return number ? std::optional((*number % 7 + 7) % 7) : std::nullopt;
}

std::optional<int> ReadDayOfMonth(std::string_view text) {
    const std::optional<int> number = QZUtils::TryParseInvariant<int>(text);
    return number && *number >= 1 && *number <= 31 ? number : std::nullopt;
}

QuestAvailabilityType Classify(std::string_view dayText) {
    if (ReadDayOfMonth(dayText)) return QuestAvailabilityType::Monthly;
    return ReadWeekday(dayText) ? QuestAvailabilityType::Weekly : QuestAvailabilityType::Date;
}

TimeSpan ReadTimeOfDay(std::string_view text) {
    const std::vector<std::string> parts = Split(text, ':');
    const auto read = [&](size_t index) {
        return index < parts.size() ? QZUtils::ParseInvariantDefault<int>(parts[index]) : 0;
    };
    return hours(read(0)) + minutes(read(1));
}

}  // namespace

std::optional<LeagueSchedule::Moment> LeagueSchedule::ReadMoment(std::string_view text, QuestAvailabilityType type) {
    const std::vector<std::string> parts = SplitTrimmed(text, ',');
    TimeSpan timeOfDay = parts.size() > 1 ? ReadTimeOfDay(parts[1]) : TimeSpan();
    std::optional<int> day;
    if (type == QuestAvailabilityType::Weekly) {
        day = ReadWeekday(parts[0]);
    } else if (type == QuestAvailabilityType::Monthly) {
        day = ReadDayOfMonth(parts[0]);
    } else if (const std::optional<DateTime> date = QZUtils::TryParseDateTime(parts[0])) {
        day = static_cast<int>(floor<days>(*date).time_since_epoch().count());
        timeOfDay += *date - floor<days>(*date);
    }
    return day ? std::optional(Moment{type, *day, timeOfDay}) : std::nullopt;
}

DateTime LeagueSchedule::Moment::GetOccurrence(DateTime near, int periods) const {
    const sys_days today = floor<days>(near);
    if (type == QuestAvailabilityType::Weekly)
        return today - (weekday(today) - Sunday) + days(day) + weeks(periods) + timeOfDay;
    if (type != QuestAvailabilityType::Monthly) return sys_days(days(day)) + timeOfDay;
    // In a month that is too short for the day, its last day stands in.
    const year_month_day date(today);
    const year_month month = date.year() / date.month() + months(periods);
    return std::min(sys_days(month / 1) + days(day - 1), sys_days(month / last)) + timeOfDay;
}

std::optional<DateTime> LeagueSchedule::Moment::GetLast(DateTime now) const {
    for (const int periods : {0, -1, -2}) {
        if (const DateTime time = GetOccurrence(now, periods); time <= now) return time;
    }
    return std::nullopt;
}

std::optional<DateTime> LeagueSchedule::Moment::GetNext(DateTime now) const {
    for (const int periods : {-1, 0, 1}) {
        if (const DateTime time = GetOccurrence(now, periods); time > now) return time;
    }
    return std::nullopt;
}

bool LeagueSchedule::AddWindow(std::string_view start, std::string_view end) {
    const QuestAvailabilityType type = Classify(SplitTrimmed(start, ',')[0]);
    const std::optional<Moment> opening = ReadMoment(start, type);
    std::optional<Moment> closing = ReadMoment(end, type);
    const bool isReadable = opening && closing;
    if (!closing) {
        closing = opening;
        // A date does not come back by itself.
        if (opening && type == QuestAvailabilityType::Date) closing->day += 365;
    }
    if (closing) windows.push_back({opening.value_or(Moment()), *closing});
    return isReadable;
}

QuestAvailabilityType LeagueSchedule::GetType() const {
    return windows.empty() ? QuestAvailabilityType::Always : windows.back().start.type;
}

std::optional<StartEndTime> LeagueSchedule::GetCurrent(DateTime now) const {
    for (const Window& window : windows) {
        const std::optional<DateTime> start = window.start.GetLast(now);
        const std::optional<DateTime> end = start ? window.end.GetNext(*start) : std::nullopt;
        if (end && now < *end) return StartEndTime{*start, *end};
    }
    return std::nullopt;
}

std::optional<DateTime> LeagueSchedule::GetLastStartTime(DateTime now) const {
    std::optional<DateTime> latest;
    for (const Window& window : windows) latest = std::max(latest, window.start.GetLast(now));
    return latest;
}

std::optional<DateTime> LeagueSchedule::GetNextStartTime(DateTime now) const {
    std::optional<DateTime> earliest;
    for (const Window& window : windows) {
        const std::optional<DateTime> start = window.start.GetNext(now);
        if (start && (!earliest || start < earliest)) earliest = start;
    }
    return earliest;
}
