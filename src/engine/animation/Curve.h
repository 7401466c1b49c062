#pragma once

#include <optional>
#include <vector>

class JsonView;

/// A value over time, drawn through keys: for tweens, clips and anything that is tuned by eye.
/// In a file it is a list of keys: [time, value] runs straight to its neighbours, [time, value, slope] and
/// [time, value, slope in, slope out] bend. "linear" and "easeInOut" name the two usual ways from 0 to 1.
class Curve {
public:
    struct Key {
        float time = 0;
        float value = 0;
        /// Value per second on either side. Where one is missing, the curve heads straight for the neighbour.
        std::optional<float> inSlope;
        std::optional<float> outSlope;
        bool operator==(const Key&) const = default;
    };

    Curve() = default;
    explicit Curve(const std::vector<Key>& keys);
    static Curve Linear(float startTime = 0, float startValue = 0, float endTime = 1, float endValue = 1);
    static Curve EaseInOut(float startTime = 0, float startValue = 0, float endTime = 1, float endValue = 1);

    /// Keys stay sorted by time; two at the same time make a jump.
    void AddKey(const Key& key);
    bool IsEmpty() const { return keys.empty(); }
    float GetEndTime() const { return keys.empty() ? 0 : keys.back().time; }
    /// Holds the first and the last value outside the keys. An empty curve is 0 everywhere.
    float Evaluate(float time) const;
    bool operator==(const Curve&) const = default;

private:
    std::vector<Key> keys;
};

void ReadField(JsonView json, Curve& curve);
