/*
 * Gives the robot's scripts a command that opens the campaign map at a quest's own difficulty;
 * with "won" it first takes the quest through the campaign's start and unlock steps.
 */
#include "engine/base/Log.h"
#include "engine/robot/Robot.h"
#include "engine/robot/ScriptLine.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/screens/map/MapCylinderController.h"
#include "modes/pve/tables/QuestData.h"
#include "ui/framework/scenes/Homecoming.h"

namespace {

/// open-map QUEST, open-map QUEST won STARS
void OpenMap(Robot& robot, ScriptLine& line) {
    const std::string questId = line.TakeWord("a quest");
    const QuestData* quest = Campaign::FindQuest(questId);
    if (!quest) Throw("there is no quest {}", questId);
    if (line.TakeIf("won")) {
        Campaign::OnQuestStarted(questId);
        Campaign::ProcessUnlocks(questId, line.TakeNumber("the stars"));
        Homecoming::Set({ReturnLocation::Map});
    }
    // No league is passed, so the map takes the one that the quest belongs to.
    MapCylinderController::OpenCylinderMap(quest, quest->Difficulty);
    robot.RunFrame();
}

}  // namespace

ROBOT_COMMAND("open-map", OpenMap);
