/*
 * Registers the commands that scripts can use. Each function takes its words from the line in the
 * order in which they are written, so the order of the calls is also the grammar. The touch
 * commands are put together from Press, Move and the robot's release, and differ in what happens
 * between them. Most commands run at least one frame, so that their input has been handled when
 * the next line begins.
 */
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/ParseNumber.h"
#include "engine/input/Input.h"
#include "engine/input/Things.h"
#include "engine/robot/Pace.h"
#include "engine/robot/Robot.h"
#include "engine/scene/World.h"
#include "engine/templates/Calls.h"

namespace {

constexpr float defaultMoveSeconds = 0.25f;
/// Long enough for a list to forget the finger's speed.
constexpr float restSeconds = 0.25f;

void Press(Robot& robot, ScriptLine& line) {
    robot.Press(robot.TakeReachablePoint(line));
}
ROBOT_COMMAND("press", Press);

void Move(Robot& robot, ScriptLine& line) {
    const bool relative = line.TakeIf("by");
    if (!relative && !line.TakeIf("to")) Throw("\"to\" or \"by\" is missing");
    // "by" counts from where the finger is now. "to" names a place that may be covered, as a drag
    // often ends on something that lies under what is dragged.
    const Vec2 goal = relative ? robot.GetFinger() + line.TakeVec2("the way") : robot.TakePoint(line);
    robot.MoveTo(goal, line.TakeIf("in") ? line.TakeNumber("the time") : defaultMoveSeconds);
}
ROBOT_COMMAND("move", Move);

void Release(Robot& robot, ScriptLine&) {
    robot.Release();
}
ROBOT_COMMAND("release", Release);

void Tap(Robot& robot, ScriptLine& line) {
    Press(robot, line);
    robot.Release();
}
ROBOT_COMMAND("tap", Tap);

void HoldDown(Robot& robot, ScriptLine& line) {
    Press(robot, line);
    // The time is read after the press, so it stands behind the thing in the script.
    robot.RunSeconds(line.TakeNumber("the time"));
    robot.Release();
}
ROBOT_COMMAND("hold", HoldDown);

void Drag(Robot& robot, ScriptLine& line) {
    Press(robot, line);
    Move(robot, line);
    // The finger rests before it lets go, so a list stays where it was dragged. Flick leaves this
    // out and the list keeps its speed.
    robot.RunSeconds(restSeconds);
    robot.Release();
}
ROBOT_COMMAND("drag", Drag);

void Flick(Robot& robot, ScriptLine& line) {
    Press(robot, line);
    Move(robot, line);
    robot.Release();
}
ROBOT_COMMAND("flick", Flick);

void Hover(Robot& robot, ScriptLine& line) {
    // With "off" there is no thing to read, and the mouse is reported as being nowhere.
    GetInput().ReportMouse(line.TakeIf("off") ? std::nullopt : std::optional(robot.TakeReachablePoint(line)));
    robot.RunFrame();
}
ROBOT_COMMAND("hover", Hover);

void Wheel(Robot& robot, ScriptLine& line) {
    Hover(robot, line);
    // The sign is turned: 3 notches in the script are reported as -3 in y.
    GetInput().ReportWheel({0, -line.TakeNumber("the number of notches")});
    robot.RunFrame();
    // The mouse is taken away again, so that nothing stays hovered for the following commands.
    GetInput().ReportMouse(std::nullopt);
}
ROBOT_COMMAND("wheel", Wheel);

void Type(Robot& robot, ScriptLine& line) {
    GetInput().ReportText(line.TakeWord("the text"));
    robot.RunFrame();
}
ROBOT_COMMAND("type", Type);

void StrikeKey(Robot& robot, ScriptLine& line) {
    const bool shift = line.TakeIf("Shift");
    const std::string name = line.TakeWord("the key");
    const std::optional<Key> key = ParseEnum<Key>(name);
    if (!key) Throw("there is no key {}", name);
    // The key's name is checked first, so a wrong one fails without a pause.
    robot.Hesitate();
    robot.StrikeKey(*key, shift);
}
ROBOT_COMMAND("key", StrikeKey);

void Frames(Robot& robot, ScriptLine& line) {
    // A fraction is rounded up: 2.5 runs three frames. 0 or less runs none.
    for (float left = line.TakeNumber("the count"); left > 0; --left) robot.RunFrame();
}
ROBOT_COMMAND("frames", Frames);

void Wait(Robot& robot, ScriptLine& line) {
    // A number means a plain stretch of time; anything else is read as the name of a condition.
    if (line.HasNumberNext()) return robot.RunSeconds(line.TakeNumber("the time"));
    const Robot::Check check = Robot::ReadCondition(line);
    robot.WaitFor(check, line.TakeIf("within") ? line.TakeNumber("the time") : Robot::defaultPatience);
}
ROBOT_COMMAND("wait", Wait);

// Checks once and runs no frame, so the condition must hold already. `wait` is the one that gives
// it time.
void Expect(Robot&, ScriptLine& line) {
    const std::string complaint = Robot::ReadCondition(line)();
    if (!complaint.empty()) Throw("{}", complaint);
}
ROBOT_COMMAND("expect", Expect);

void Call(Robot& robot, ScriptLine& line) {
    SceneObject& thing = GetThing(line.TakeWord("the thing"));
    const ActionCall call(line.TakeWord("the action"));
    // A missing target is reported here by name, before the action is invoked.
    if (!call.FindTarget(thing)) Throw("nothing at or above {} knows {}", thing.GetPath(), call.GetName());
    call.Invoke(thing);
    robot.RunFrame();
}
ROBOT_COMMAND("call", Call);

void SetPace(Robot&, ScriptLine& line) {
    // A seed of 0 is allowed and turns the pauses and delays off.
    const std::optional<uint32_t> seed = ParseNumber<uint32_t>(line.TakeWord("the seed"));
    if (!seed) Throw("the seed must be a whole number");
    WorldService<Pace>().Follow(*seed);
}
ROBOT_COMMAND("pace", SetPace);

/// Frames without a display are over as soon as their work is done. Here they last as long as in a window.
void PlayInRealTime(Robot& robot, ScriptLine& line) {
    const double gameStart = World::GetClock().GetRealTime();
    const auto wallStart = std::chrono::steady_clock::now();
    Robot patient([&] {
        robot.RunFrame();
        const std::chrono::duration<double> played(World::GetClock().GetRealTime() - gameStart);
        std::this_thread::sleep_until(wallStart + played);
    });
    // The whole command is one word of the outer line. A failure in it is reported with its own
    // source and line inside those of the outer script.
    patient.Play(line.TakeWord("the command"));
}
ROBOT_COMMAND("in-real-time", PlayInRealTime);

}  // namespace
