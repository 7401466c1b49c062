/*
 * Plays three scripts through the game and prints the peak memory of the evening and of the week,
 * each beside the peak of a short visit home. Both must stay under 400 MB.
 */
#include "Figure.h"
#include "engine/files/Assets.h"
#include "support/GameRun.h"

namespace {

double MeasurePeak(std::string_view play) {
    const std::string script = Assets::GetProjectFolder() / "tests/plays/game" / play;
    return RunGame({"--seed", "1", "--script", script}).peakMegabytes;
}

}  // namespace

FIGURES(MemoryOfAWeek) {
    const double baseline = MeasurePeak("home.play");
    // The short visit is played once, and its peak is copied in here for both figures.
    const auto print = [baseline](std::string_view name, double megabytes) {
        Figure{.name = name,
               .value = megabytes,
               .unit = "MB",
               .baselineName = "home and one level",
               .baseline = baseline,
               .goal = "under 400 MB",
               .goalIsMet = megabytes < 400}
            .Print();
    };
    print("peak memory of a new player's whole evening", MeasurePeak("evening.play"));
    print("peak memory of the week after it", MeasurePeak("week.play"));
}
