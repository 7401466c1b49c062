// What plays can do with the HUD of a level. docs/levels.md lists it.

#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/wrestler/CharacterClipEventReceiver.h"
#include "battle/level/rules/LevelRun.h"
#include "engine/animation/Animator.h"
#include "engine/robot/Robot.h"

namespace {

void ChargePower(Robot& robot, ScriptLine&) {
    const Ref<GRGame> battle = GRGame::Instance();
    if (!battle || !battle->HasLevel()) Throw("No level is being played");
    battle->GetRun().power.state.MaxOutPowerCharge();
    robot.RunFrame();
}
ROBOT_COMMAND("charge-power", ChargePower);

Robot::Check IsPerforming(ScriptLine& line) {
    return [clip = line.TakeWord("a clip")]() -> std::string {
        const Ref<CharacterClipEventReceiver> wrestler = FindFirst<CharacterClipEventReceiver>();
        if (!wrestler) return "no wrestler is in the ring";
        const std::string_view playing = wrestler->GetComponent<Animator>()->GetState().name;
        return playing == clip ? "" : fmt::format("he performs {}", playing);
    };
}
ROBOT_CONDITION("performing", IsPerforming);

}  // namespace
