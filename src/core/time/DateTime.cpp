/*
 * Turns texts and Unix numbers into UTC instants and durations, and back. The parsers walk a
 * pointer through the text: a Take helper reads one part and moves the pointer behind it, or
 * leaves it in place when no format fits. The order of the calls is therefore the order of the
 * parts, date, time of day, zone, and a text counts only if the pointer has reached its end. The
 * Load functions add a fallback or an empty result on top of the parsers.
 */
#include "core/time/DateTime.h"

#include <ctime>

#include "core/json/FieldReaders.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"

using namespace std::chrono;

namespace QZUtils {
namespace {

constexpr DateTime endOfYear9999 = sys_days(year(10000) / 1 / 1) - milliseconds(1);
constexpr int firstYearOfTm = 1900;

bool IsRepresentable(DateTime time) {
    return time >= zeroDateTime && time <= endOfYear9999;
}

/// Reads the start of `text` with the first of the formats that fits, and moves `text` behind it.
std::optional<std::tm> Take(const char*& text, std::initializer_list<const char*> formats) {
    for (const char* format : formats) {
        // Each try starts from cleared fields, since a format that fails halfway may already have
        // filled some.
        std::tm parts{};
        if (const char* rest = strptime(text, format, &parts)) {
            text = rest;
            return parts;
        }
    }
    return std::nullopt;
}

std::optional<year_month_day> TakeDate(const char*& text) {
    // Month first is tried before year first. "2020-01-31" still falls through to the second
    // format, because no month number followed by a hyphen can be read from "2020".
    const auto parts = Take(text, {"%m-%d-%Y", "%Y-%m-%d", "%m/%d/%Y", "%Y/%m/%d", "%a, %d %b %Y", "%a, %b %d, %Y",
                                   "%b %d, %Y", "%b %d %Y", "%d %b %Y"});
    if (!parts) return std::nullopt;
    return year(parts->tm_year + firstYearOfTm) / (parts->tm_mon + 1) / parts->tm_mday;
}

/// "1/31/20" means 2020, but "0001-01-01" means the year 1.
year_month_day CompleteShortYear(year_month_day date, std::string_view written) {
    constexpr int firstOfLastCentury = 50;
    const int number = static_cast<int>(date.year());
    // The year counts as written in full if its four-digit form occurs in the text. "1/31/20"
    // lacks "0020" and becomes 2020, "1/31/75" becomes 1975, and "0001-01-01" keeps the year 1,
    // which `zeroDateTime` relies on.
    if (number >= 100 || written.find(fmt::format("{:04}", number)) != std::string_view::npos) return date;
    return date + years(number < firstOfLastCentury ? 2000 : 1900);
}

TimeSpan TakeFraction(const char*& text) {
    if (*text != '.') return {};
    TimeSpan fraction{};
    int weight = 100;
    // The weight runs 100, 10, 1 and then 0, so ".5" gives 500 ms and ".1234567" gives 123 ms:
    // digits after the third are passed over but add nothing.
    for (++text; *text >= '0' && *text <= '9'; ++text, weight /= 10) fraction += milliseconds((*text - '0') * weight);
    return fraction;
}

std::optional<TimeSpan> TakeTimeOfDay(const char*& text) {
    // Longer forms come first. "%H:%M:%S" would also fit "6:00:00 PM", but would leave " PM"
    // unread and make the whole text fail.
    const auto parts = Take(text, {"%I:%M:%S %p", "%I:%M %p", "%I %p", "%H:%M:%S", "%H:%M"});
    if (!parts) return std::nullopt;
    return hours(parts->tm_hour) + minutes(parts->tm_min) + seconds(parts->tm_sec) + TakeFraction(text);
}

seconds TakeZoneOffset(const char*& text) {
    // A blank in a format also matches no blank at all, so an offset may follow the time directly.
    // " GMT%z" must precede " GMT", which would leave the offset behind.
    const auto parts = Take(text, {" GMT%z", " GMT", " UTC", " %z"});
    return seconds(parts ? parts->tm_gmtoff : 0);
}

}  // namespace

int64_t EpochTime(DateTime time) {
    return duration_cast<seconds>(time.time_since_epoch()).count();
}

int64_t UTCToEpochTimeMillis(DateTime time) {
    return time.time_since_epoch().count();
}

DateTime EpochTimeMillisToUTC(int64_t milliseconds) {
    const DateTime time{TimeSpan(milliseconds)};
    return IsRepresentable(time) ? time : zeroDateTime;
}

DateTime EpochToDateTime(int64_t seconds) {
    // The range is checked in seconds, before the conversion to milliseconds multiplies by 1000
    // and could overflow.
    if (seconds < EpochTime(zeroDateTime) || seconds > EpochTime(endOfYear9999)) Throw("{} s is no date", seconds);
    return sys_seconds(std::chrono::seconds(seconds));
}

DateTime ServerTimestamp(int64_t milliseconds) {
    const DateTime time{TimeSpan(milliseconds)};
    if (!IsRepresentable(time)) Throw("{} ms is no date", milliseconds);
    return time;
}

std::optional<DateTime> TryParseDateTime(std::string_view text) {
    const std::string trimmed(Trim(text));
    const char* rest = trimmed.c_str();
    std::optional<year_month_day> date = TakeDate(rest);
    if (date) date = CompleteShortYear(*date, trimmed);
    if (date && (*rest == 'T' || *rest == ',')) ++rest;
    const std::optional<TimeSpan> timeOfDay = TakeTimeOfDay(rest);
    const seconds zoneOffset = TakeZoneOffset(rest);
    // Text left over fails. So does a date that the calendar lacks, such as 30 February, which
    // strptime lets through. Without a date there must at least be a time.
    if (*rest != '\0' || (date ? !date->ok() : !timeOfDay)) return std::nullopt;

    const sys_days day = date ? sys_days(*date) : floor<days>(DeviceTimeUtc());
    // The offset is what local time is ahead of UTC, hence the minus: 18:00 at +02:00 is 16:00
    // UTC. A date alone means midnight.
    return day + timeOfDay.value_or(TimeSpan()) - zoneOffset;
}

DateTime ParseDateTime(std::string_view text, DateTime fallback) {
    return TryParseDateTime(text).value_or(fallback);
}

std::optional<TimeSpan> TryParseTimeSpan(std::string_view text) {
    text = Trim(text);
    const int sign = text.starts_with('-') ? -1 : 1;
    if (sign < 0) text.remove_prefix(1);

    std::optional<uint32_t> dayCount = 0;
    // A point before the first colon ends the days, a later one starts the fraction: "1.02:30:00"
    // is a day and 2.5 hours. Hours stop at 23, so longer spans need the days part.
    if (const size_t point = text.find('.'); point < text.find(':')) {
        dayCount = TryParseInvariant<uint32_t>(text.substr(0, point));
        text.remove_prefix(point + 1);
    }
    const std::string clock(text);
    const char* rest = clock.c_str();
    const std::optional<TimeSpan> timeOfDay = TakeTimeOfDay(rest);
    if (!dayCount || !timeOfDay || *rest != '\0') return std::nullopt;
    return sign * (days(*dayCount) + *timeOfDay);
}

TimeSpan ParseTimeSpan(std::string_view text, TimeSpan fallback) {
    return TryParseTimeSpan(text).value_or(fallback);
}

DateTime LoadDateTime(const JsonObject& object, std::string_view key, DateTime fallback) {
    return ParseDateTime(LoadString(object, key, ""), fallback);
}

std::optional<DateTime> LoadDateTimeOrNull(const JsonObject& object, std::string_view key) {
    const DateTime time = LoadDateTime(object, key);
    // A text that spells out the first day of year 1 gives none too, just like an absent one.
    if (time == zeroDateTime) return std::nullopt;
    return time;
}

std::string ToIsoText(DateTime time) {
    // Rounding down, not toward zero, keeps the time of day positive before 1970: -1 ms is
    // 23:59:59 on 31 December 1969.
    const sys_days day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z", int(date.year()), unsigned(date.month()),
                       unsigned(date.day()), clock.hours().count(), clock.minutes().count(), clock.seconds().count());
}

local_time<TimeSpan> ToLocalTime(DateTime time) {
    const std::time_t unixSeconds = EpochTime(time);
    std::tm local{};
    localtime_r(&unixSeconds, &local);
    // Only the offset is taken from the C library. It is the one in force at `time`, so summer
    // time is right for that instant, and the milliseconds survive.
    return local_time<TimeSpan>(time.time_since_epoch() + seconds(local.tm_gmtoff));
}

}  // namespace QZUtils
