#pragma once

#include <string>
#include <vector>

/// What one run of the game has cost.
struct GameRun {
    /// On the wall, from starting the program to its end.
    double seconds;
    /// The most main memory that the program has used at once.
    double peakMegabytes;
};

/// Runs the game that was built beside this program, headless and with these options. Throws when it fails.
GameRun RunGame(std::vector<std::string> options);
