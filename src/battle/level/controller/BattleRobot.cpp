// What plays can ask about the level game. docs/levels.md lists it.

#include "battle/level/controller/GRGame.h"
#include "battle/level/controller/LevelReporter.h"
#include "engine/robot/Robot.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr float longestShow = 90;

Robot::Check IsPlaying(ScriptLine& line) {
    const int number = static_cast<int>(line.TakeNumber("the level's number"));
    return [number]() -> std::string {
        const Ref<GRGame> battle = GRGame::Instance();
        if (!battle || battle->GetLevelIndex() + 1 != number) return "that level is not loaded";
        if (!battle->CanAcceptUserInput(true))
            return fmt::format("it is in {}", GetEnumName(battle->GetCurrentGameState()));
        return InputLock::IsLocked() || UIManager::Instance()->GetScreenCount() > 0 ? "input is locked or covered" : "";
    };
}
ROBOT_CONDITION("playing", IsPlaying);

Robot::Check IsReported(ScriptLine&) {
    return [] { return LevelReporter::HasReport() ? "a level's report waits for the server" : ""; };
}
ROBOT_CONDITION("reported", IsReported);

// Which chests and superstars a win brings depends on the dice, so a play cannot list the taps.
void TakePrizes(Robot& robot, ScriptLine&) {
    const auto hasLedOn = [] {
        return !SceneFlowManager::InBattleScene() || UIManager::Instance()->IsOpen("battle_prebattle_popup");
    };
    const auto findButton = []() -> std::string {
        for (const char* button : {"frontend_characterunlock/Advance", "frontEnd_starchest_details/Claim",
                                   "battle_postmatch_simple_victory/Next"}) {
            ScriptLine condition(fmt::format("reachable {}", button));
            if (Robot::ReadCondition(condition)().empty()) return button;
        }
        return "";
    };
    while (true) {
        robot.WaitFor([&] { return hasLedOn() || !findButton().empty() ? "" : "no victory screen leads on"; },
                      longestShow);
        if (hasLedOn()) return;
        robot.Play("tap " + findButton() + "\n wait 1");
    }
}
ROBOT_COMMAND("take-prizes", TakePrizes);

}  // namespace
