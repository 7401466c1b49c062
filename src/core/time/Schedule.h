#pragma once

#include <vector>

#include "core/time/DateTime.h"

/// A time that is open from `start` up to, but not including, `end`.
struct Schedule {
    DateTime start;
    DateTime end;
    /// It opens every week, also in the weeks before `start`.
    bool repeat = false;

    /// Reads a list of lists [start, end, repeat], and leaves out those that never open.
    static std::vector<Schedule> LoadList(const JsonObject& row, std::string_view key);

    /// Returns the occurrence in which `time` lies.
    std::optional<Schedule> FindOccurrence(DateTime time) const;
};
