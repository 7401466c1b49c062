/*
 * Draws random numbers from three separate generators, so that one use does not shift the sequence
 * of another. The value functions all draw through GetBits from the current one, while game seeds
 * have their own.
 */
#include "core/util/QelRandom.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/base/Log.h"

namespace {

struct RandomStreams {
    std::mt19937 current{std::random_device()()};
    std::mt19937 other{std::random_device()()};
    std::mt19937 gameSeeds{std::random_device()()};
};

RandomStreams& GetStreams() {
    static RandomStreams streams;
    return streams;
}

}  // namespace

QelRandom::Background::Background() {
    // While this object lives, draws come from the other generator and the main sequence stands
    // still. A second one inside it would swap back.
    std::swap(GetStreams().current, GetStreams().other);
}

QelRandom::Background::~Background() {
    std::swap(GetStreams().current, GetStreams().other);
}

void QelRandom::SetSeed(uint32_t seed) {
    GetStreams().current.seed(seed);
    GetStreams().other.seed(seed + 1);
    GetStreams().gameSeeds.seed(seed + 2);
}

uint32_t QelRandom::GetBits() {
    return static_cast<uint32_t>(GetStreams().current());
}

uint32_t QelRandom::DrawGameSeed() {
    return static_cast<uint32_t>(GetStreams().gameSeeds());
}

float QelRandom::GetValue() {
    constexpr uint32_t highest = (1 << 24) - 1;  // a float holds 24 bits exactly
    // Both 0 and 1 can come out.
    return static_cast<float>(GetBits() & highest) / highest;
}

int QelRandom::GetValue(int min, int max) {
    const double count = static_cast<double>(max) - min + 1;
    // A draw of 1 would land one past the end: for 1 to 6 it gives 1 + 6 = 7, which is cut to 6.
    // Counting in double keeps wide ranges from overflowing.
    return static_cast<int>(std::min<double>(std::floor(min + count * GetValue()), max));
}

float QelRandom::GetValue(float min, float max) {
    return min + (max - min) * GetValue();
}

int QelRandom::GetRandomIndex(int count) {
    if (count < 1) Throw("A random index was asked for among {} elements", count);
    return GetValue(0, count - 1);
}
