#pragma once

#include <string_view>

namespace Analytics {

/// A step of the tutorial, as its row names it.
struct TutorialStep {
    /// Its place among all steps, and among those of its block.
    int index = 0;
    int indexInBlock = 0;
    std::string_view id;
    std::string_view blockId;
    /// No step follows it.
    bool isFinal = false;
};

void TrackFteFlow(const TutorialStep& completed);

}  // namespace Analytics
