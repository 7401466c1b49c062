#pragma once

/// A value that grows with a level, from `min` at growth 0 to `max` at growth 1.
struct MinMaxVal {
    int min = 0;
    int max = 0;

    /// Not clamped.
    float GetInterpolatedParamsValue(float growth) const {
        return static_cast<float>(min) + static_cast<float>(max - min) * growth;
    }
    /// Whether the whole part of the value rises from one growth to the other.
    bool IsGrowthSignificant(float currentGrowth, float nextGrowth) const {
        return static_cast<long long>(GetInterpolatedParamsValue(nextGrowth)) >
               static_cast<long long>(GetInterpolatedParamsValue(currentGrowth));
    }
    bool operator==(const MinMaxVal&) const = default;
};
