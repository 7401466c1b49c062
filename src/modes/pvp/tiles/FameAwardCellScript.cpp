/*
 * Shows one fame milestone with its first reward and lets the player collect it when a letter
 * comes with it. Populate decides between the fame target and the collect button, and
 * OnClickCollect claims the letter, plays the animation and then raises the event for its
 * listeners. The letter stays in the cell until the next Populate.
 */
#include "modes/pvp/tiles/FameAwardCellScript.h"

#include "core/text/FillText.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "modes/pvp/FamePrizes.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

void FillFameCellSample(FameAwardCellScript& cell) {
    MakeSampleTournament();
    // The sample tournament has to exist first, and it needs at least two milestones.
    cell.Populate(&PVPHubController::Instance()->GetMilestones()->MilestoneEntries.at(1));
}

}  // namespace

SCREEN("pvp_fame_cell", FameAwardCellScript, FillFameCellSample);

void FameAwardCellScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, FameTargetText, FameGroupObject, CollectButtonObject, rewardList);
    FIELDS(f, CollectAwardTween, ShiftPositionTween);
    ACTIONS(f, OnClickAwards, OnClickCollect);
}

void FameAwardCellScript::Populate(const PVPMilestoneEntry* milestone, std::shared_ptr<MailData> letter) {
    mailToClaim = std::move(letter);
    CollectButtonObject->SetActive(mailToClaim != nullptr);
    FameGroupObject->SetActive(milestone && !mailToClaim);
    // Clearing comes before the early return, so a cell that is filled again without a milestone
    // does not keep its old reward.
    rewardList->Clear();
    if (!milestone) return;
    FameTargetText->SetText(TextValue(milestone->FamePointRequired).text);
    if (!milestone->RewardEntries.empty()) rewardList->Add(milestone->RewardEntries.front());
}

void FameAwardCellScript::OnClickAwards() {
    PVPHubController::Instance()->OnClickFameReward();
}

Routine FameAwardCellScript::OnClickCollect() {
    // Until the answer says otherwise the claim counts as failed. In that case the routine ends
    // with letter and button unchanged, and the player can click again.
    Outcome outcome = Outcome::Failed;
    co_await Answer([this](Completion done) { FamePrizes::Claim(mailToClaim, rewardList->GetObject(), done); },
                    &outcome);
    if (outcome != Outcome::Done) co_return;
    co_await CollectAwardTween->PlayAndWait();
    claimed.Raise();
}
