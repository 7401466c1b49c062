#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Hold.h"
#include "engine/base/Object.h"

/// Time in seconds, moved only by its owner: the main loop, a test, or rules that keep a time of their own.
/// Game time follows the time scale and stands still while that is 0; real time always runs.
class Clock : public Object {
public:
    static constexpr float physicsStep = 0.02f;

    /// Begins the next frame, `realSeconds` after the last one.
    void Advance(double realSeconds);
    /// Begins the next frame at exactly this game time, whatever the time scale.
    void AdvanceTo(double gameTime);
    /// For time in which no frame ran, as while the program was paused.
    void SkipRealTime(double seconds) { realTime += seconds; }

    uint64_t GetFrame() const { return frame; }
    double GetTime() const { return time; }
    double GetRealTime() const { return realTime; }
    float GetFrameTime() const { return frameTime; }
    float GetRealFrameTime() const { return realFrameTime; }

    /// The product of all scales that are held.
    float GetTimeScale() const;
    Hold HoldTimeScale(float scale);

private:
    uint64_t frame = 0;
    double time = 0;
    double realTime = 0;
    float frameTime = 0;
    float realFrameTime = 0;
    std::vector<float> heldScales;
};
