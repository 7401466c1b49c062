#pragma once

#include <cstdint>
#include <vector>

class RBEEventData;

/// One run of an event, achievement or mission, in Unix seconds. Both ends belong to it.
struct RunningEvent {
    const RBEEventData* event = nullptr;
    int64_t start = 0;
    int64_t end = 0;
};

inline constexpr int64_t secondsADay = 24 * 60 * 60;

/// When the missions have last changed, in Unix seconds. They change every day at that time.
int64_t GetMissionDayStart();
/// What runs now, in the order of the table. Of the missions, five take turns each day, and the one that counts them
/// always runs.
std::vector<RunningEvent> ListRunningEvents();
