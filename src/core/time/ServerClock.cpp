/*
 * Keeps the server's time as the device's time plus an offset. Replies feed the offset through
 * UpdateServerTime, and the other server times are computed from it on each call.
 */
#include "core/time/ServerClock.h"

using namespace std::chrono;

namespace QZUtils {
namespace {

struct Clocks {
    std::function<DateTime()> heldDeviceClock;
    TimeSpan serverTimeDiff{};
} clocks;

}  // namespace

DateTime ServerTimeUtc() {
    return DeviceTimeUtc() + clocks.serverTimeDiff;
}

int64_t EpochTime() {
    return EpochTime(ServerTimeUtc());
}

int64_t EpochTimeMillis() {
    return UTCToEpochTimeMillis(ServerTimeUtc());
}

void UpdateServerTime(DateTime serverTime) {
    const TimeSpan difference = serverTime - DeviceTimeUtc();
    // The new offset is compared with the kept one, so small differences cannot add up unnoticed:
    // with 5 s kept, 5.8 s is ignored and 6.2 s replaces it.
    if (abs(difference - clocks.serverTimeDiff) > seconds(1)) clocks.serverTimeDiff = difference;
}

TimeSpan GetServerTimeDiff() {
    return clocks.serverTimeDiff;
}

DateTime ServerTimeNextDate(weekday day, int hour, int minute) {
    const sys_days tomorrow = floor<days>(ServerTimeUtc()) + days(1);
    // Subtracting weekdays gives 0 to 6 days. Asked on a Wednesday for Wednesday, it adds 6 to
    // Thursday and lands a week from today.
    return tomorrow + (day - weekday(tomorrow)) + hours(hour) + minutes(minute);
}

DateTime DeviceTimeUtc() {
    return clocks.heldDeviceClock ? clocks.heldDeviceClock() : floor<TimeSpan>(system_clock::now());
}

Hold HoldDeviceClock(std::function<DateTime()> now) {
    // The exchange also resets the offset, and the lambda puts back both clock and offset. Offsets
    // learned meanwhile are lost, and nested holds must end in reverse order.
    return Hold([before = std::exchange(clocks, {std::move(now)})] { clocks = before; });
}

}  // namespace QZUtils
