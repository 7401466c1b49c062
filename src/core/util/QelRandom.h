#pragma once

#include <cstdint>
#include <utility>

/// Random numbers for all that is no part of a running board or fight, which have dice of their own. Main thread only.
/// They start differently at every launch; after `SetSeed` they are the same on every machine.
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
    /// The seed of the next board or fight. It does not depend on the numbers above, of which sounds and loading tips
    /// take as many as there is time for.
    static uint32_t DrawGameSeed();

    /// While it lives, numbers come from a second stream, so that what happens by itself changes nobody's luck.
    class Background {
    public:
        Background();
        ~Background();
        Background(const Background&) = delete;
        Background& operator=(const Background&) = delete;
    };
};
