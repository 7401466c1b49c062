#pragma once

#include <cstdint>
#include <vector>

/// Sound that is ready to be played; with two channels, left and right alternate.
struct Samples {
    int rate = 44100;
    int channels = 1;
    std::vector<int16_t> values;

    float GetSeconds() const { return float(values.size() / channels) / float(rate); }
};
