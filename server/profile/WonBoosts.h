#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "net/protocol/WireFields.h"

/// The boosts that the player has won, by their ids. They run from the moment in which they were granted, and the
/// player's calendar lists them.
struct WonBoosts {
    /// Unix seconds.
    struct Run {
        int64_t start = 0;
        int64_t end = 0;

        void Describe(WireFields& f) {
            f("start", start);
            f("end", end);
        }
    };

    static constexpr std::string_view stateKey = "wonBoosts";
    std::map<std::string, Run> runs;

    void Describe(WireFields& f) { f("runs", runs); }

    /// One that still runs goes on for so much longer.
    void Start(const std::string& boostId, int64_t now, int seconds) {
        Run& run = runs[boostId];
        if (run.end <= now) run = {now, now};
        run.end += seconds;
    }
};
