#pragma once

#include <cstdint>

/// The season store changes its stock once in every period. Times are Unix seconds of the server's clock.
namespace SeasonClock {

/// It is a day while the tuning values name no length.
int64_t GetPeriodSeconds();
/// When the period began in which that time lies.
int64_t GetPeriodStart(int64_t time);
/// The seconds from now until the next change, counted from an earlier one.
int GetSeasonStoreRefreshTimer(int64_t lastUpdate);
/// When the latest change was, counted from an earlier one.
int64_t GetLatestChange(int64_t earlierChange);

}  // namespace SeasonClock
