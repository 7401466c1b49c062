#include "battle/fight/hud/moves/AbilityHelp.h"

#include "battle/board/rules/powers/CellSelection.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/TargetSelection.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(AbilityHelp);

namespace {

/// Each pick sounds this much higher than the one before, up to an octave.
constexpr float pitchPerPick = 0.125f;

}  // namespace

void AbilityHelp::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, abilityHelpRoot, abilityHelpTitle, abilityHelpMessage, waitingButton, readyButton, refusalTween);
    FIELDS(f, tallyRoot, tallyText, tallyTemplate, openMark, checkedMark, mostTallyMarks, GemHighlightSound,
           refusalSound);
    ACTIONS(f, OnClearClicked, OnConfirmClicked);
}

void AbilityHelp::Show(std::shared_ptr<FightDirector> director, Ref<BoardView> view) {
    if (!director->GetSelection()) return;
    fight = std::move(director);
    const AbilityItem& move = *fight->GetSelectingMove();
    const CombatantBuffs buffs = fight->GetActive(PlayerType::User).GetBuffs();
    abilityHelpTitle->SetText(move.Form->Name);
    abilityHelpMessage->SetText(move.GetParsedInstructions(&buffs));
    abilityHelpRoot->SetActive(true);
    selection = view->GetComponent<TargetSelection>();
    selection->Begin({.touched = {this, &AbilityHelp::OnCellTouched},
                      .getReach = [this](CellIndex cell) { return GetReach(cell); },
                      .ruledOut = view->GetGeometry().GetInsideCells() - fight->GetSelection()->pickable,
                      .takesSeveral = true});
    ShowPicks();
}

void AbilityHelp::Hide() {
    if (!std::exchange(fight, nullptr)) return;
    abilityHelpRoot->SetActive(false);
    if (selection) selection->End();
    if (!question.expired()) SimplePopupController::Instance()->RemovePopup(question);
}

CellSet AbilityHelp::GetReach(CellIndex cell) const {
    const CellSelection* picks = fight->GetSelection();
    if (!picks) return {};
    // A touch that can pick nothing is heard too, so that it can be answered.
    return picks->GetReach(cell) | CellSet::Of(cell);
}

void AbilityHelp::OnCellTouched(CellIndex cell) {
    const CellSelection* picks = fight ? fight->GetSelection() : nullptr;
    if (!picks) return;
    const CellSet before = picks->GetCells();
    fight->ToggleCell(cell);
    if (picks->GetCells() == before) {
        refusalTween->Play();
        return PlaySoundEffect(refusalSound);
    }
    PlaySoundEffect(GemHighlightSound, std::min(1 + pitchPerPick * static_cast<float>(picks->GetPicks().size()), 2.f));
    ShowPicks();
}

void AbilityHelp::ShowPicks() {
    const CellSelection& picks = *fight->GetSelection();
    selection->ShowPicks(picks.GetCells());
    ShowTally(static_cast<int>(picks.GetPicks().size()), picks.GetSelectCount());
    waitingButton->SetActive(!picks.IsComplete());
    readyButton->SetActive(picks.IsComplete());
}

void AbilityHelp::ShowTally(int picked, int wanted) {
    const int marks = wanted <= mostTallyMarks ? wanted : 0;
    while (std::ssize(tallyObjects) < marks) tallyObjects.push_back(tallyTemplate.Instantiate(tallyRoot));
    for (int i = 0; i < std::ssize(tallyObjects); ++i) {
        tallyObjects[i]->GetObject().SetActive(i < marks);
        tallyObjects[i]->SetSprite(i < picked ? checkedMark : openMark);
    }
    tallyText->GetObject().SetActive(marks == 0);
    tallyText->SetText(fmt::format("{}/{}", picked, wanted));
}

void AbilityHelp::OnClearClicked() {
    if (fight && fight->ClearSelection() == FightRefusal::None) ShowPicks();
}

void AbilityHelp::OnConfirmClicked() {
    const CellSelection* picks = fight ? fight->GetSelection() : nullptr;
    if (!picks || !question.expired()) return;
    if (picks->IsComplete()) return DoConfirm();
    const char* text = picks->GetPicks().empty() ? "!!CONFIRM_NO_GEMS_SELECTED" : "!!CONFIRM_NOT_ENOUGH_GEMS_SELECTED";
    question = SimplePopupController::Instance()->ShowPrompt("", text, Callback<>(this, &AbilityHelp::DoConfirm));
}

void AbilityHelp::DoConfirm() {
    if (fight && fight->ConfirmSelection() == FightRefusal::None) Hide();
}
