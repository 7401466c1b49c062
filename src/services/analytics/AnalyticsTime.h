#pragma once

#include <fmt/chrono.h>

#include "core/time/DateTime.h"

namespace Analytics {

/// Writes an instant as events and user properties carry it: "2020-01-31 18:00:00.250000".
inline std::string FormatTime(DateTime time) {
    const auto second = std::chrono::floor<std::chrono::seconds>(time);
    const std::chrono::microseconds fraction = time - second;
    return fmt::format("{:%F %T}.{:06}", fmt::gmtime(second.time_since_epoch().count()), fraction.count());
}

}  // namespace Analytics
