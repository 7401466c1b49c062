#pragma once

#include <cstdint>
#include <utility>

/// The one stream of random numbers behind the board, the computer player and the move scripts. Main thread only.
/// It starts differently at every launch; after `SetSeed` it is the same on every machine.
class QelRandom {
public:
    static void SetSeed(uint32_t seed);

    /// From 0 to 1; both ends can occur.
    static float GetValue();
    /// From `min` to `max`, both included.
    static int GetValue(int min, int max);
    static float GetValue(float min, float max);
    /// From 0 to `count` - 1. Throws when there is nothing to choose from.
    static int GetRandomIndex(int count);

    template <class List>
    static void Shuffle(List& list) {
        for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) std::swap(list[i], list[GetValue(0, i)]);
    }

    /// 32 random bits.
    static uint32_t GetBits();

    /// While it lives, numbers come from a second stream, so that what happens by itself changes nobody's luck.
    class Background {
    public:
        Background();
        ~Background();
        Background(const Background&) = delete;
        Background& operator=(const Background&) = delete;
    };
};
