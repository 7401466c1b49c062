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

/// What runs now, in the order of the table. Of the missions, five take turns each day, and the one that counts them
/// always runs.
std::vector<RunningEvent> ListRunningEvents();
