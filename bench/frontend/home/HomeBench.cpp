#include "Figure.h"
#include "battle/scene/Ring.h"
#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/app/Frame.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/screens/UIManager.h"

namespace {

void RunOneFrame() {
    RunFrame(1.0 / 60);
}

/// Figures are meshed by workers, so frames alone do not bring them.
void LetSettle() {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
    while (std::chrono::steady_clock::now() < end) RunOneFrame();
}

/// This is what moves on the gallery's ring page: the ring with its two wrestlers.
double MeasureRing() {
    const World world;
    const Ref<Ring> ring = Instantiate<Ring>("battle/ring");
    ring->SetWrestler(RingSide::Left, "mothwing");
    ring->SetWrestler(RingSide::Right, "lobster");
    LetSettle();
    return MeasureSeconds(RunOneFrame);
}

}  // namespace

FIGURES(TheRestingHomeScreen) {
    Tables::LoadAll(ContentFolder::Demo());
    Language::ReloadLanguage();
    const double baseline = MeasureRing() * 1e6;
    {
        const World world;
        Instantiate("ui/services");
        MakeSamplePlayer();
        Instantiate("frontend/bars");
        UIManager::Instance()->QueuePush(UIManager::mainMenuRootName, {}, true);
        LetSettle();

        // The light changes and the wrestler fidgets now and then; a frame at rest is one between those.
        std::vector<size_t> counts;
        for (int frame = 0; frame < 600; ++frame) counts.push_back(CountAllocations(RunOneFrame));
        const double busyFrames = std::ranges::count_if(counts, [](size_t count) { return count > 0; });
        const double microseconds = MeasureSeconds(RunOneFrame) * 1e6;
        Figure{"a frame of the resting home screen, without drawing",
               microseconds,
               "us",
               "the ring with two wrestlers",
               baseline,
               "at most twice",
               microseconds <= 2 * baseline}
            .Print();
        Figure{"frames of home that allocate",          busyFrames,     "frames", "all in ten seconds", 600,
               "only where a fidget or a light begins", busyFrames <= 6}
            .Print();
    }
    Tables::UnloadAll();
}
