/*
 * Measures the processor time that opening each tab of the main menu takes, with the game run
 * headless by a script. The figure writes the script to a temporary folder and starts the
 * application on it, with a server connected at start-up. Each measure-tab line of the script then
 * calls MeasureTab, which prints one figure of its own.
 */
#include <ctime>

#include "Figure.h"
#include "core/language/Language.h"
#include "engine/app/Application.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/robot/Robot.h"
#include "net/transport/ServerLink.h"
#include "ui/framework/scenes/QelSceneManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

// Two frames at 60 a second, which is about 33.3 ms.
constexpr double longestMilliseconds = 2 * 1000.0 / 60;

/// The processor time of this thread, which leaves out what workers load.
double GetMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

bool IsStanding(std::string_view screen) {
    const Ref<UIManager> screens = UIManager::Instance();
    // The name is compared only once no transition is running, so a screen that is still moving in
    // does not count as standing.
    return screens->IsScreenTransitionIdle() && screens->TopScreen()->GetTemplateShortName() == screen;
}

/// Taps a tab for the first time, and runs frames until its screen stands.
void MeasureTab(Robot& robot, ScriptLine& line) {
    // The words are taken in the order of the script line: first the screen to wait for, then the
    // tab to tap.
    const std::string screen = line.TakeWord("the screen");
    const Vec2 tab = robot.TakeReachablePoint(line);
    // The two stand for the press and the release, which come before the loop. If the screen
    // stands after three more frames, the count is 5, and the rest is measured over 5 frames as
    // well.
    int frames = 2;
    const double start = GetMilliseconds();
    robot.Press(tab);
    robot.Release();
    for (; !IsStanding(screen); ++frames) robot.RunFrame();
    const double opening = GetMilliseconds() - start;

    robot.RunSeconds(2);
    const double restStart = GetMilliseconds();
    for (int frame = 0; frame < frames; ++frame) robot.RunFrame();
    const double resting = GetMilliseconds() - restStart;
    const std::string name = fmt::format("opening {}, in {} frames", screen, frames);
    // The limit applies to the whole opening, summed over all its frames, and not to a single
    // frame.
    Figure{.name = name,
           .value = opening,
           .unit = "ms",
           .baselineName = "as many frames at rest",
           .baseline = resting,
           .goal = "at most two frames",
           .goalIsMet = opening <= longestMilliseconds}
        .Print();
}
ROBOT_COMMAND("measure-tab", MeasureTab);

constexpr std::string_view visits = R"(
go-home
stock-up
measure-tab frontEnd_roster_default RosterTab
measure-tab frontEnd_gacha_main LootTab
measure-tab frontEnd_store StoreTab
measure-tab frontEnd_inventory_grid BagTab
measure-tab frontEnd_main_menu_root HomeTab
)";

}  // namespace

FIGURES(OpeningATab) {
    // The folder is declared first and so outlives the application, which reads the script from
    // it. If the script cannot be written, no figure is printed.
    const TemporaryFolder folder;
    const std::string script = folder / "tabs.play";
    if (!WriteFileAtomically(script, visits)) return;
    Application application({.title = "Tabs"});
    ServerLink server(application);
    const std::array arguments{"bench", "--headless", "--script", script.c_str()};
    application.Run(arguments.size(), arguments.data(), [&] {
        server.Connect(false);
        Language::ReloadLanguage();
        QelSceneManager::Instance()->LoadLevel("StartScene");
    });
}
