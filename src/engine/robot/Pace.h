#pragma once

#include <cstdint>
#include <random>

/// How fast a play is played: `WorldService<Pace>()`. By default the robot acts at once, and a reply of the server is
/// there in the next frame. With a seed it is a person who plays: he pauses, and his network is slow at times.
class Pace {
public:
    /// The same seed gives the same pauses. 0 makes the robot act at once again.
    void Follow(uint32_t seed);

    /// What the robot waits before its next tap or key, in seconds. Short pauses are more frequent than long ones.
    float DrawPause();
    /// By how many seconds the next reply is late.
    float DrawDelay();
    /// A pace for a second robot, which is like this one.
    uint32_t DrawSeed();

private:
    bool isPersonal = false;
    std::mt19937 pauses;
    /// They have dice of their own, because the number of requests can depend on the machine.
    std::mt19937 delays;
};
