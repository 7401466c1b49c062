/*
 * Folds each frame's rate into running totals, so no list of samples is kept, and raises a report
 * when the period is over.
 */
#include "core/scene/FPSRecorder.h"

#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"

COMPONENT(FPSRecorder);

void FPSRecorder::OnFrame() {
    const Clock& clock = World::GetClock();
    if (clock.GetFrameTime() <= 0) return;
    if (period.count++ == 0) period.startTime = clock.GetRealTime();

    const float rate = 1 / clock.GetRealFrameTime();
    const float deviation = rate - period.mean;
    period.mean += deviation / static_cast<float>(period.count);
    // This is Welford's method, which needs the deviation from both the old and the new mean.
    // Rates of 50 and 60 give a mean of 55 and a sum of 50.
    period.squaredDeviations += deviation * (rate - period.mean);
    period.low = std::min(period.low, rate);
    period.high = std::max(period.high, rate);

    constexpr double periodSeconds = 60;
    if (clock.GetRealTime() > period.startTime + periodSeconds) RecordAndReset();
}

void FPSRecorder::RecordAndReset() {
    // The deviation divides by `count - 1`. A period that is too short simply continues.
    if (period.count < 2) return;
    // The period is reset before the event, so a handler that calls back in finds a fresh one.
    const Period ended = std::exchange(period, {});
    reported.Raise({.scene = Scenes::GetCurrentName(),
                    .average = ended.mean,
                    .low = ended.low,
                    .high = ended.high,
                    .samples = ended.count,
                    .standardDeviation = std::sqrt(ended.squaredDeviations / static_cast<float>(ended.count - 1))});
}
