#include "battle/level/tiles/GoalRow.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/level/LevelBoards.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/goals/BattleGoalIcon.h"
#include "engine/base/Log.h"
#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "profile/PlayerInfoScript.h"
#include "ui/framework/layout/FlowLayout.h"
#include "ui/framework/layout/PackCards.h"

COMPONENT(GoalRow);

void GoalRow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, cardTemplate, cards);
}

void GoalRow::Clear() {
    cards->GetObject().DestroyChildren();
    Layout::MarkDirty(GetObject());
}

int GoalRow::CountCards() const {
    return static_cast<int>(cards->GetObject().GetChildren().size());
}

Vec2 GoalRow::GetFullSize(int lines) const {
    const int columns = (CountCards() + lines - 1) / lines;
    const Vec2 card = cardTemplate.FindPrototype()->GetRect().GetSize();
    return (card + cards->GetSpacing()) * Vec2(columns, lines) - cards->GetSpacing();
}

LayoutSize GoalRow::GetLayoutSize(Axis axis) {
    return {.min = 0, .preferred = axis == Horizontal ? std::max(GetFullSize(1).x, 0.f) : -1};
}

void GoalRow::OnLateFrame() {
    if (CountCards() == 0) return;
    const Vec2 card = cardTemplate.FindPrototype()->GetRect().GetSize();
    const CardGrid grid(CountCards(), card, cards->GetSpacing(), GetRect().GetSize());
    cards->GetRect().SetSize(GetFullSize(grid.rows));
    cards->GetTransform().SetLocalScale(Vec3(grid.scale));
}

const LevelBoardDef* GoalRow::ShowTargets(const LevelData* level) {
    Clear();
    board.reset();
    if (!level) return nullptr;
    try {
        board = LevelBoards::Load(*level);
    } catch (const std::exception& error) {
        // The battle tells the player, if he starts this level.
        Log::Warning("The goals of a level cannot be shown: {}", error.what());
        return nullptr;
    }
    for (const GoalInfo& goal : board->goals) cardTemplate.Instantiate(cards->GetObject())->UpdateIcon(goal, *board);
    return board.get();
}

GoalRow::Progress GoalRow::ShowMissing() {
    const Ref<GRGame> battle = GRGame::Instance();
    if (!battle || !battle->HasLevel()) {
        ShowTargets(GameStateData::Current().CurrentLevelData);
        return {.total = CountCards()};
    }
    Clear();
    const DWGameBoard& playedBoard = battle->GetGame().GetBoard();
    Progress progress{.total = static_cast<int>(playedBoard.GetGoals().size())};
    for (int goal = 0; goal < progress.total; ++goal) {
        cardTemplate.Instantiate(cards->GetObject())->UpdateIcon(playedBoard, goal);
        if (playedBoard.IsGoalCompleted(goal)) ++progress.completed;
    }
    return progress;
}
