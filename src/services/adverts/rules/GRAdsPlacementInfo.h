#pragma once

/// How often a placement may reward. A limit of 0 is none, and a negative one forbids the placement.
struct GRAdsPlacementInfo {
    int rateLimit = 0;
    int lifetimeLimit = 0;
    /// The length of the time frame in which `rateLimit` counts.
    int rateTimeInHours = 24;

    bool isAllowed(int timeFrameCount, int lifetimeCount) const {
        if (rateLimit < 0 || lifetimeLimit < 0) return false;
        return (rateLimit == 0 || timeFrameCount < rateLimit) && (lifetimeLimit == 0 || lifetimeCount < lifetimeLimit);
    }
};
