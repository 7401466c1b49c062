#include "Figure.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "core/language/Language.h"
#include "core/scene/FPSRecorder.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "core/time/ServerClock.h"
#include "engine/app/Frame.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "frontend/carousel/EventCarousel.h"
#include "frontend/sidebar/Sidebar.h"
#include "modes/events/EventSamples.h"
#include "modes/events/tiles/WinStreakTiles.h"
#include "store/SampleStore.h"
#include "superstars/stage/CharacterModelScript.h"
#include "tutorial/TutorialController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

void RunOneFrame() {
    RunFrame(frameTime);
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

/// Home with a live event, a win streak, offers and a loot machine, on a clock that goes by the frames. Measure within
/// its first minute: after that the carousel looks for news, and the frame rate is reported.
class BusyHome {
public:
    BusyHome() {
        Instantiate("ui/services");
        MakeSampleEvent();
        MakeSampleStreak();
        SampleStore::Ensure();
        Instantiate("frontend/bars");
        TutorialController::Instance()->CompleteAllTutorials();
        UIManager::Instance()->QueuePush(UIManager::mainMenuRootName, {}, true);
        LetSettle();
        FindFirst<CharacterModelScript>()->fidgets = false;  // At rest he only breathes.
        // What a link shows is made at its first turn in the sidebar, so here there is room for all.
        for (const Ref<Sidebar> sidebar : FindAll<Sidebar>()) sidebar->SetMaxCount(99);
        LetSettle();
        start = World::GetClock().GetRealTime();
        for (int frame = 0; frame < 120; ++frame) RunOneFrame();  // The countdowns lose their full hours.
        FPSRecorder::Instance()->RecordAndReset();
    }

private:
    DateTime GetTime() const {
        constexpr DateTime noon = std::chrono::sys_days(std::chrono::January / 6 / 2024) + std::chrono::hours(12);
        const std::chrono::duration<double> passed(start ? World::GetClock().GetRealTime() - *start : 0);
        return noon + std::chrono::floor<DateTime::duration>(passed);
    }

    const World world;
    std::optional<double> start;
    const Hold clock = QZUtils::HoldDeviceClock([this] { return GetTime(); });
};

size_t CountAllocationsOfFrames(int count) {
    return CountAllocations([count] {
        for (int frame = 0; frame < count; ++frame) RunOneFrame();
    });
}

}  // namespace

FIGURES(TheRestingHomeScreen) {
    Tables::LoadAll(ContentFolder::Demo());
    Language::ReloadLanguage();
    const double baseline = MeasureRing() * 1e6;
    {
        const BusyHome home;
        FindFirst<EventCarousel>()->GetObject().SetActive(false);
        const size_t allocations = CountAllocationsOfFrames(600);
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

// In 30 s the carousel turns three times.
FIGURES(TheTurningCarousel) {
    Tables::LoadAll(ContentFolder::Demo());
    Language::ReloadLanguage();
    {
        const BusyHome home;
        const size_t allocations = CountAllocationsOfFrames(1800);
        const double microseconds = MeasureSeconds(RunOneFrame) * 1e6;
        FindFirst<EventCarousel>()->GetObject().SetActive(false);
        RunOneFrame();
        const double baseline = MeasureSeconds(RunOneFrame) * 1e6;
        Figure{"a frame of home with its carousel turning",
               microseconds,
               "us",
               "home without it",
               baseline,
               "at most 1.5 times, no allocation",
               microseconds <= 1.5 * baseline && allocations == 0}
            .Print();
    }
    Tables::UnloadAll();
}
