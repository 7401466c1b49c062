// What plays can ask about the level game. docs/levels.md lists it.

#include "battle/controller/GRGame.h"
#include "battle/controller/LevelReporter.h"
#include "engine/robot/Robot.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/UIManager.h"

namespace {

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

}  // namespace
