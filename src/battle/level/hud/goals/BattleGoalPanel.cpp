#include "battle/level/hud/goals/BattleGoalPanel.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/HudFlights.h"
#include "battle/level/hud/goals/BattleGoalIcon.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "ui/framework/layout/PackCards.h"

COMPONENT(BattleGoalPanel);

void BattleGoalPanel::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, cardList, iconTemplate);
}

void BattleGoalPanel::OnCreate() {
    Singleton::OnCreate();
    view->gameChanged.Connect(this, &BattleGoalPanel::Reset);
}

void BattleGoalPanel::Reset() {
    SetEnabled(true);
    cardList->DestroyChildren();
    goalIcons.clear();
    completedCount = 0;
    const LevelBoardDef& level = view->GetGame().GetLevel();
    for (size_t index = 0; level.useGoals && index < level.goals.size(); ++index) {
        goalIcons.push_back(iconTemplate.Instantiate(cardList));
        goalIcons.back()->UpdateIcon(level.goals[index], level);
    }
    view->GetComponent<HudFlights>()->goalIcons.assign(goalIcons.begin(), goalIcons.end());
    OnRectChanged();
}

void BattleGoalPanel::OnRectChanged() {
    if (cardList) PackCards(*cardList, 9, 1);
}

void BattleGoalPanel::OnLateFrame() {
    if (goalIcons.empty()) return;
    // Until the view has told all, the rules have counted pieces that have not begun to fly.
    if (view->IsUpToDate() && view->GetGame().GetTurnCount() >= 0) UpdateIcons();
}

void BattleGoalPanel::UpdateIcons() {
    const DWGameBoard& board = view->GetGame().GetBoard();
    int completed = 0;
    float tallest = 0;
    for (int index = 0; index < std::ssize(goalIcons); ++index) {
        goalIcons[index]->UpdateIcon(board, index);
        completed += goalIcons[index]->IsComplete();
        tallest = std::max(tallest, goalIcons[index]->GetRect().GetSize().y);
    }
    if (std::exchange(tallestCard, tallest) != tallest) OnRectChanged();
    if (std::exchange(completedCount, completed) < completed && completed < std::ssize(goalIcons)) {
        goalCompleted.Raise();
    }
}

bool BattleGoalPanel::AreObjectiveIconsBusy() const {
    return !view->IsUpToDate() || std::ranges::any_of(goalIcons, [](auto icon) { return icon->IsBusy(); });
}
