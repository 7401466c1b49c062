#include "Figure.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/app/Frame.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "profile/SamplePlayer.h"
#include "superstars/stage/CharacterModelScript.h"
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

/// This is the ring with two wrestlers at rest.
double MeasureRing() {
    const World world;
    const auto ring = Instantiate<WrestlerFightController>("battle/fight-ring");
    ring->LoadTeam(PlayerType::User, {{"mothwing"}});
    ring->LoadTeam(PlayerType::Opponent, {{"lobster"}});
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
        FindFirst<CharacterModelScript>()->fidgets = false;  // At rest he only breathes.
        LetSettle();

        const size_t allocations = CountAllocations([] {
            for (int frame = 0; frame < 600; ++frame) RunOneFrame();
        });
        const double microseconds = MeasureSeconds(RunOneFrame) * 1e6;
        Figure{"a frame of the resting home screen, without drawing",
               microseconds,
               "us",
               "the ring with two wrestlers",
               baseline,
               "at most twice, no allocation",
               microseconds <= 2 * baseline && allocations == 0}
            .Print();
    }
    Tables::UnloadAll();
}
