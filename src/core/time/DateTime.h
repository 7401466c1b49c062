#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/json/Json.h"

using TimeSpan = std::chrono::milliseconds;
/// An instant. All are UTC; `DateTime{}` is the start of 1970.
using DateTime = std::chrono::sys_time<TimeSpan>;

/// Stands for "no date" in tables and saves.
inline constexpr DateTime zeroDateTime = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);

namespace QZUtils {

/// Unix seconds, cut toward zero.
int64_t EpochTime(DateTime time);
int64_t UTCToEpochTimeMillis(DateTime time);
/// Gives `zeroDateTime` outside the years 1 to 9999.
DateTime EpochTimeMillisToUTC(int64_t milliseconds);
/// From Unix seconds. Throws outside the years 1 to 9999.
DateTime EpochToDateTime(int64_t seconds);
/// From Unix milliseconds. Throws outside the years 1 to 9999.
DateTime ServerTimestamp(int64_t milliseconds);

/// Takes ISO 8601, month/day/year, English month names and the form of HTTP headers, each with an optional time
/// (24-hour, or with AM or PM) and zone. Without a zone the text is UTC; a time alone is today's.
std::optional<DateTime> TryParseDateTime(std::string_view text);
DateTime ParseDateTime(std::string_view text, DateTime fallback);
/// Takes [-][days.]hours:minutes[:seconds[.fraction]].
std::optional<TimeSpan> TryParseTimeSpan(std::string_view text);
TimeSpan ParseTimeSpan(std::string_view text, TimeSpan fallback);

/// Absent, null and a text that is no date give `fallback`; a value that is no text throws.
DateTime LoadDateTime(const JsonObject& object, std::string_view key, DateTime fallback = zeroDateTime);
std::optional<DateTime> LoadDateTimeOrNull(const JsonObject& object, std::string_view key);

/// "2020-01-31T18:00:00Z"
std::string ToIsoText(DateTime time);
/// What the device's wall clock reads at `time`. For showing only: never compare it with other instants.
std::chrono::local_time<TimeSpan> ToLocalTime(DateTime time);

}  // namespace QZUtils
