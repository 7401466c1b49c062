/*
 * Plays two scripts through the game and compares their peak memory, where only the evening's own
 * peak, not its distance from the baseline, decides the goal.
 */
#include "Figure.h"
#include "engine/files/Assets.h"
#include "support/GameRun.h"

namespace {

double MeasurePeak(std::string_view play) {
    // Both scripts run with seed 1, which keeps the peaks comparable between runs.
    const std::string script = Assets::GetProjectFolder() / "tests/plays/game" / play;
    return RunGame({"--seed", "1", "--script", script}).peakMegabytes;
}

}  // namespace

FIGURES(MemoryOfAnEvening) {
    const double baseline = MeasurePeak("home.play");
    const double megabytes = MeasurePeak("evening.play");
    Figure{.name = "peak memory of a new player's whole evening",
           .value = megabytes,
           .unit = "MB",
           .baselineName = "home and one level",
           .baseline = baseline,
           .goal = "under 400 MB",
           .goalIsMet = megabytes < 400}
        .Print();
}
