/*
 * Moves two tutorial lessons on by the level of the shown wrestler: a goal already met advances
 * the tutorial at once, and a goal still open does so after a short delay.
 */
#include "roster/screens/hub/RaiseLevelTutorial.h"

#include "engine/scene/Component.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

struct Lesson {
    std::string_view check;
    int goalLevel;
    std::string_view stateIfReached;
    std::string_view stateOtherwise;
};
constexpr Lesson lessons[] = {
    {"Backstage2_RaiseLevelCheck", 2, "Backstage2_Levelup", "Backstage2_RaiseLevel"},
    {"Backstage2_RaiseLevelTo5Check", 5, "Backstage2_LevelupDone", "Backstage2_RaiseLevelTo5"},
};
constexpr double stepDelaySeconds = 0.1;

}  // namespace

void RaiseLevelTutorial::Update(Component& screen, int level) {
    for (const Lesson& lesson : lessons) {
        // A waiting step holds back both lessons, as the calls in the next frames would otherwise
        // schedule it again.
        if (pendingStep.IsActive() || !Neighbour<ITutorial>().IsStateActiveAndNotPassed(lesson.check)) continue;
        if (level >= lesson.goalLevel) return Neighbour<ITutorial>().AdvanceToState(lesson.stateIfReached);
        pendingStep = screen.CallLater(
            stepDelaySeconds, [state = lesson.stateOtherwise] { Neighbour<ITutorial>().AdvanceToState(state); });
    }
}
