#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/Component.h"

/// Has the label beside it show a number, and count up or down to a new one with a hop.
///
///     {"id": "coins", "label": "", "class": "CountUp", "pattern": "+{0}", "style": "counter"}
class CountUp : public Component {
public:
    /// This key or text goes around the number, which stands for "{0}" in it.
    std::string pattern = "{0}";
    float seconds = 0.6f;

    void Describe(Fields& f) override;
    /// A label that is switched off in mid-count jumps to its goal.
    void OnDisable() override;

    /// Shows the number at once, and ends any counting.
    void Set(int64_t number);
    /// Counts on from the number that is shown now, so a new goal may arrive while it runs.
    void CountTo(int64_t number);

private:
    void ShowProgress(float fraction);
    void Write(int64_t number);

    int64_t start = 0;
    int64_t goal = 0;
    std::optional<int64_t> shown;
    RoutineHandle counting;
};
