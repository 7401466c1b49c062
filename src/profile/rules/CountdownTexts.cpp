/*
 * Splits a number of seconds into units and writes the ones worth showing with their localized
 * abbreviations. Duration does the splitting, small helpers write one unit each, and the public
 * functions choose which units appear. BuildSeasonDaysString also supplies the time inside the
 * countdown sentences. BuildTimeAgoString stands apart: it starts from a point in time and
 * measures it against the server's clock.
 */
#include "profile/rules/CountdownTexts.h"

#include <fmt/core.h>

#include <algorithm>

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"

namespace CountdownTexts {
namespace {

constexpr int mostBoostHours = 99;

struct Duration {
    int days;
    /// These include the hours of the days.
    int hours;
    int minutes;
    int seconds;

    // Negative totals count as 0. 90061 seconds give 1 day, 25 hours, 1 minute and 1 second, so a
    // caller that shows days must take the hours modulo 24.
    explicit Duration(int total) {
        total = std::max(total, 0);
        days = total / 86400;
        hours = total / 3600;
        minutes = total / 60 % 60;
        seconds = total % 60;
    }
};

// Each of these writes a number with the short name of its unit.
std::string Days(int days) {
    return fmt::format("{}{}", days, QelLocalization::Get("!!DAY_ABBREV"));
}

// `digits` is a least width filled with zeros, so 5 with 2 digits becomes 05, and a longer number
// is never cut.
std::string Hours(int hours, int digits = 1) {
    return fmt::format("{:0{}}{}", hours, digits, QelLocalization::Get("!!HR_ABBREV"));
}

std::string Minutes(int minutes, int digits = 1) {
    return fmt::format("{:0{}}{}", minutes, digits, QelLocalization::Get("!!MIN_ABBREV"));
}

std::string Seconds(int seconds) {
    return fmt::format("{:02}{}", seconds, QelLocalization::Get("!!SEC_ABBREV"));
}

std::string BuildUnderAnHour(const Duration& time) {
    return time.minutes == 0 ? Seconds(time.seconds)
                             : Minutes(time.minutes) + EngineUtils::GetUnitGap() + Seconds(time.seconds);
}

std::string BuildSentence(std::string_view key, int seconds) {
    return ReplaceAll(QelLocalization::Get(key), "<timer>", BuildSeasonDaysString(seconds));
}

}  // namespace

std::string BuildSeasonDaysString(int seconds) {
    const Duration time(seconds);
    const int hoursOfDay = time.hours % 24;
    // In the first hour of a day the minutes take the place of the hours: 86700 seconds read "1d
    // 05m", not "1d 00h".
    if (time.days > 0)
        return Days(time.days) + EngineUtils::GetUnitGap() +
               (hoursOfDay > 0 ? Hours(hoursOfDay, 2) : Minutes(time.minutes, 2));
    if (time.hours == 0) return BuildUnderAnHour(time);
    return Hours(time.hours) + EngineUtils::GetUnitGap() + Minutes(time.minutes);
}

std::string BuildTimerString(int seconds) {
    return BuildSentence("!!TIMER_COUNTDOWN", seconds);
}

std::string BuildTimerStringForDailyGacha(int seconds) {
    if (seconds == 0) return QelLocalization::Get("!!BUTTON_COLLECT") + "!";
    return BuildSentence("!!DAILY_GACHA_COUNTDOWN", seconds);
}

std::string BuildTimerString2(int seconds) {
    const Duration time(seconds);
    // The hours are not reduced by whole days, so they may pass 24.
    return fmt::format("{}:{:02}:{:02}", time.hours, time.minutes, time.seconds);
}

std::string BuildTimerStringForHealthPack(int seconds) {
    const Duration time(seconds);
    if (time.days > 0) return fmt::format("{}:{:02}", Days(time.days), time.hours % 24);
    if (time.hours > 0) return fmt::format("{}:{:02}", time.hours, time.minutes);
    return fmt::format("{}:{:02}", time.minutes, time.seconds);
}

std::string BuildBoostTimeLeftString(int seconds) {
    const Duration time(seconds);
    // The cap starts at 100 full hours. 359999 seconds still read "99h 59m" without the plus, and
    // 360000 are the first to get it.
    if (time.hours > mostBoostHours) return Hours(mostBoostHours) + EngineUtils::GetUnitGap() + Minutes(59) + "+";
    return time.hours > 0 ? Hours(time.hours) + EngineUtils::GetUnitGap() + Minutes(time.minutes, 2)
                          : BuildUnderAnHour(time);
}

std::string BuildBoostNarrowTimeLeftString(int seconds) {
    const Duration time(seconds);
    if (time.hours > mostBoostHours) return Hours(mostBoostHours) + "+";
    if (time.hours > 0) return Hours(time.hours);
    // Seconds appear only in the last minute; before that the rest is cut off, so 119 seconds read
    // "1m".
    return time.minutes > 0 ? Minutes(time.minutes) : Seconds(time.seconds);
}

std::string BuildTimeAgoString(DateTime time) {
    // A time ahead of the server's clock gives negative minutes, which the first test below turns
    // into "now".
    const auto minutes = std::chrono::floor<std::chrono::minutes>(QZUtils::ServerTimeUtc() - time).count();
    const auto hours = minutes / 60;
    const auto days = hours / 24;
    if (minutes < 1) return QelLocalization::Get("!!CHAT_NOW");
    if (hours < 1) return FillText("!!MIN_AGO", {minutes});
    if (days < 1) return FillText(hours == 1 ? "!!HR_AGO" : "!!HRS_AGO", {hours});
    // Days are whole spans of 24 hours, not calendar days: 47 hours ago is still 1 day and takes
    // the singular text.
    return FillText(days == 1 ? "!!DAY_AGO" : "!!DAYS_AGO", {days});
}

}  // namespace CountdownTexts
