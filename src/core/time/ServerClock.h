#pragma once

#include "core/time/DateTime.h"
#include "engine/base/Hold.h"

// Offers, events and cool-downs are judged by the server's clock, which is kept as an offset from the device's.
// The offset lasts for the process. Main thread only.
namespace QZUtils {

DateTime ServerTimeUtc();
/// The server's time in Unix seconds and milliseconds.
int64_t EpochTime();
int64_t EpochTimeMillis();

/// Called with the time that a reply carries. A correction of a second or less is taken for the reply's travel
/// time and ignored, so that timers do not jitter.
void UpdateServerTime(DateTime serverTime);
/// The server's time minus the device's.
TimeSpan GetServerTimeDiff();

/// The next such weekday at that time of day. Today never counts.
DateTime ServerTimeNextDate(std::chrono::weekday day, int hour, int minute);

DateTime DeviceTimeUtc();
/// While held, `now` stands in for the device's clock, and the server's offset starts again from 0.
Hold HoldDeviceClock(std::function<DateTime()> now);

}  // namespace QZUtils
