#include "store/rules/SeasonClock.h"

#include "core/time/ServerClock.h"
#include "store/tables/StoreParams.h"

namespace {

constexpr int64_t hourSeconds = 60 * 60;

}  // namespace

int64_t SeasonClock::GetPeriodSeconds() {
    const int hours = StoreParams::Get().SeasonStoreTimerDuration;
    return (hours > 0 ? hours : 24) * hourSeconds;
}

int64_t SeasonClock::GetPeriodStart(int64_t time) {
    return time - (time - StoreParams::Get().SeasonStoreStartTime * hourSeconds) % GetPeriodSeconds();
}

int SeasonClock::GetSeasonStoreRefreshTimer(int64_t lastUpdate) {
    return static_cast<int>(GetPeriodSeconds() - (QZUtils::EpochTime() - lastUpdate) % GetPeriodSeconds());
}

int64_t SeasonClock::GetLatestChange(int64_t earlierChange) {
    return QZUtils::EpochTime() + GetSeasonStoreRefreshTimer(earlierChange) - GetPeriodSeconds();
}
