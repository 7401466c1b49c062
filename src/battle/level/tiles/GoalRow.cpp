#include "battle/level/tiles/GoalRow.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/level/LevelBoards.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/goals/BattleGoalIcon.h"
#include "engine/base/Log.h"
#include "engine/templates/Fields.h"
#include "profile/PlayerInfoScript.h"

COMPONENT(GoalRow);

void GoalRow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, cardTemplate);
}

const LevelBoardDef* GoalRow::ShowTargets(const LevelData* level) {
    GetObject().DestroyChildren();
    board.reset();
    if (!level) return nullptr;
    try {
        board = LevelBoards::Load(*level);
    } catch (const std::exception& error) {
        // The battle tells the player, if he starts this level.
        Log::Warning("The goals of a level cannot be shown: {}", error.what());
        return nullptr;
    }
    for (const GoalInfo& goal : board->goals) cardTemplate.Instantiate(GetObject())->UpdateIcon(goal, *board->content);
    return board.get();
}

GoalRow::Progress GoalRow::ShowMissing() {
    const Ref<GRGame> battle = GRGame::Instance();
    if (!battle || !battle->HasLevel()) {
        ShowTargets(GameStateData::Current().CurrentLevelData);
        return {.total = static_cast<int>(GetObject().GetChildren().size())};
    }
    GetObject().DestroyChildren();
    const DWGameBoard& playedBoard = battle->GetGame().GetBoard();
    Progress progress{.total = static_cast<int>(playedBoard.GetGoals().size())};
    for (int goal = 0; goal < progress.total; ++goal) {
        cardTemplate.Instantiate(GetObject())->UpdateIcon(playedBoard, goal);
        if (playedBoard.IsGoalCompleted(goal)) ++progress.completed;
    }
    return progress;
}
