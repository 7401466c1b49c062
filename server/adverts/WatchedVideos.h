#pragma once

#include "net/protocol/WireFields.h"

/// What the server knows of the videos that a player has watched. The counters in the player's save are only the
/// client's copy of this. Times are Unix seconds.
struct WatchedVideos {
    static constexpr std::string_view stateKey = "videos";

    struct Views {
        int inTimeFrame = 0;
        /// It is 0 before the first view.
        int64_t timeFrameEnd = 0;
        int lifetime = 0;
        int64_t lastRewardTime = 0;

        void Describe(WireFields& f) {
            f("inTimeFrame", inTimeFrame);
            f("timeFrameEnd", timeFrameEnd);
            f("lifetime", lifetime);
            f("lastRewardTime", lastRewardTime);
        }
    };

    std::map<std::string, Views> byPlacement;
    /// The last tile of the theater's series that was watched, and when the series ends.
    int theaterIndex = 0;
    int64_t theaterEnd = 0;

    void Describe(WireFields& f) {
        f("byPlacement", byPlacement);
        f("theaterIndex", theaterIndex);
        f("theaterEnd", theaterEnd);
    }
};
