#include "engine/base/Clock.h"
#include "engine/input/Things.h"
#include "engine/robot/Robot.h"
#include "engine/scene/World.h"
#include "tutorial/TutorialController.h"
#include "tutorial/panel/TutorialPanel.h"
#include "tutorial/tables/TutorialDataManager.h"
#include "ui/framework/input/InputLock.h"

// The robot's commands `learn`, `skip-lessons` and `interrupt-lesson`, and its conditions `lesson` and `no-lesson`.
// docs/lessons.md describes them.
namespace {

constexpr float longestStep = 30;
constexpr float secondsBetweenTries = 0.5f;
constexpr int mostTries = 20;

std::string GetShownStep() {
    const Ref<TutorialController> lessons = TutorialController::Instance();
    return lessons && lessons->GetRunner().IsShown() ? lessons->GetCurrentStateId() : "";
}

void SkipLessons(Robot& robot, ScriptLine&) {
    if (const Ref<TutorialController> lessons = TutorialController::Instance()) lessons->CompleteAllTutorials();
    robot.RunFrame();
}
ROBOT_COMMAND("skip-lessons", SkipLessons);

Robot::Check ShowsStep(ScriptLine& line) {
    const std::string step = line.TakeWord("a step's id");
    return [step] { return GetShownStep() == step ? "" : fmt::format("the step \"{}\" is shown", GetShownStep()); };
}
ROBOT_CONDITION("lesson", ShowsStep);

/// No lesson runs, and nothing is left of one.
Robot::Check HasNoLesson(ScriptLine&) {
    return []() -> std::string {
        const Ref<TutorialController> lessons = TutorialController::Instance();
        if (lessons && lessons->IsAnyTutorialActive()) return "the step " + lessons->GetCurrentStateId() + " runs";
        if (InputLock::IsLocked()) return "input is locked";
        if (World::GetClock().GetTimeScale() != 1) return "the clock does not run as usual";
        const Ref<TutorialPanel> panel = FindFirst<TutorialPanel>();
        return panel && !panel->IsClear() ? "the panel shows something" : "";
    };
}
ROBOT_CONDITION("no-lesson", HasNoLesson);

/// Makes the move, taps the plate or taps the thing that the step is about.
void FollowStep(Robot& robot) {
    if (TutorialController::Instance()->GetRunner().GetCurrent()->PopupType == TutorialState::PopupTypeEnum::PlayMove)
        return robot.Play("play-moves 1");
    std::optional<Vec2> point = FindReach("Speech/GoOn").point;
    if (!point) {
        const std::vector<Ref<SceneObject>> things = FindFirst<TutorialPanel>()->GetPointedThings();
        if (things.empty()) Throw("The step {} points at nothing", GetShownStep());
        point = FindScreenPoint(*things.front(), Vec2(0.5f));
    }
    robot.Press(*point);
    robot.Release();
}

// learn [COUNT]
void Learn(Robot& robot, ScriptLine& line) {
    const int count = line.IsAtEnd() ? INT_MAX : static_cast<int>(line.TakeNumber("how many steps"));
    const auto isDue = [] {
        return !GetShownStep().empty() || !Neighbour<ITutorial>().IsAnyTutorialActive() ? "" : "no step is shown";
    };
    for (int i = 0; i < count; ++i) {
        robot.WaitFor(isDue, longestStep);
        const std::string step = GetShownStep();
        if (step.empty()) return;
        robot.Hesitate();
        // What the step is about may still be moving, so he taps again like any player.
        for (int tries = 0; GetShownStep() == step; ++tries) {
            if (tries == mostTries) Throw("The lesson does not go on after {}", step);
            FollowStep(robot);
            robot.RunSeconds(secondsBetweenTries);
        }
    }
}
ROBOT_COMMAND("learn", Learn);

// forget-lesson [LESSON]
void ForgetLesson(Robot&, ScriptLine& line) {
    const Ref<TutorialController> lessons = TutorialController::Instance();
    if (!line.IsAtEnd()) return lessons->GetRunner().ResetBlock(line.TakeWord("a lesson's id"));
    if (lessons) lessons->ResetAllTutorials();
}
ROBOT_COMMAND("forget-lesson", ForgetLesson);

/// What may come between a player and his lesson. The first is a tap beside what the step asks for.
constexpr const char* interruptions[]{
    "press 12 560 \n release",
    "key Back",
    "server kill \n wait 1 \n server start",
    "call SessionManager ReloadGame \n wait 1",
    "follow-link grindle://dat.action.store \n wait 1",
};

// interrupt-lesson LESSON "SCRIPT"
void InterruptLesson(Robot& robot, ScriptLine& line) {
    const std::string blockId = line.TakeWord("a lesson's id");
    const std::string wayThere = line.TakeWord("a script that leads to where it begins");
    const size_t stepCount = TutorialDataManager::Instance().GetBlocks(blockId).at(0)->states.size();
    for (size_t step = 0; step < stepCount; ++step) {
        for (const char* interruption : interruptions) {
            robot.Play(wayThere);
            TutorialController& lessons = *TutorialController::Instance();
            lessons.GetRunner().ResetBlock(blockId);
            if (!lessons.StartTutorialBlock(blockId, false)) Throw("{} does not start", blockId);
            robot.Play(fmt::format("learn {}", step));
            robot.WaitFor([] { return !GetShownStep().empty() ? "" : "no step is shown"; }, longestStep);
            robot.Play(fmt::format("{} \n skip-lessons \n wait no-lesson within 60", interruption));
        }
    }
}
ROBOT_COMMAND("interrupt-lesson", InterruptLesson);

}  // namespace
