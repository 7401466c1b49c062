/*
 * Moves game time and real time forward together, with the product of the held scales applied to
 * game time alone.
 */
#include "engine/base/Clock.h"

#include <algorithm>
#include <numeric>

#include "engine/base/Ref.h"

void Clock::Advance(double realSeconds) {
    const double seconds = realSeconds * GetTimeScale();
    ++frame;
    time += seconds;
    realTime += realSeconds;
    frameTime = static_cast<float>(seconds);
    realFrameTime = static_cast<float>(realSeconds);
}

void Clock::AdvanceTo(double gameTime) {
    ++frame;
    frameTime = realFrameTime = static_cast<float>(gameTime - time);
    realTime += gameTime - time;
    time = gameTime;
}

float Clock::GetTimeScale() const {
    return std::accumulate(heldScales.begin(), heldScales.end(), 1.f, std::multiplies());
}

Hold Clock::HoldTimeScale(float scale) {
    heldScales.push_back(scale);
    // Removes a single entry of that value, so if 0 is held twice, releasing one still leaves time
    // standing. The reference covers a hold that outlives the clock.
    return Hold([clock = Ref(this), scale] {
        if (clock) clock->heldScales.erase(std::ranges::find(clock->heldScales, scale));
    });
}
