#pragma once

#include <optional>

#include "core/time/DateTime.h"

/// From when until when something is sold. A side without a date is open.
struct SaleWindow {
    std::optional<DateTime> start;
    std::optional<DateTime> end;

    /// By the server's clock, both ends included.
    bool IsOpen() const;
    /// Seconds to the end; 0 without one.
    int64_t GetTimeLeft() const;
};
