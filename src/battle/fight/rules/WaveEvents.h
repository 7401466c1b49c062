#pragma once

#include <vector>

#include "engine/base/Completion.h"

/// What others do around each wave of a fight, such as a story's scene. The subscribers run one after the other, and
/// the fight waits for each one's answer. One that is added meanwhile runs from the next wave on.
struct WaveEvents {
    /// The wave is in the ring, and no passive has run yet.
    std::vector<std::function<void(Completion)>> OnPreWave;
    /// One side is beaten, and all has been shown. The flag says that it is the user's.
    std::vector<std::function<void(bool P1Defeated, Completion)>> OnPostWave;
};
