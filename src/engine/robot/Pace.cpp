/*
 * Draws pauses, delays and seeds from two generators that start from one seed.
 */
#include "engine/robot/Pace.h"

#include <algorithm>

namespace {

constexpr float longestPause = 1.6f;
constexpr float delay = 1;
constexpr int repliesForEachDelay = 10;

}  // namespace

void Pace::Follow(uint32_t seed) {
    isPersonal = seed != 0;
    pauses.seed(seed);
    delays.seed(seed);
}

float Pace::DrawPause() {
    if (!isPersonal) return 0;
    // Squaring favours short pauses: a share of 0.5 gives 0.4 s, not 0.8 s.
    const float share = static_cast<float>(pauses()) / static_cast<float>(std::mt19937::max());
    return longestPause * share * share;
}

float Pace::DrawDelay() {
    return isPersonal && delays() % repliesForEachDelay == 0 ? delay : 0;
}

uint32_t Pace::DrawSeed() {
    // 0 would switch the second robot's pauses off.
    return isPersonal ? std::max<uint32_t>(pauses(), 1) : 0;
}
