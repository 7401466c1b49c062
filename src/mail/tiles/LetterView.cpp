#include "mail/tiles/LetterView.h"

#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/RewardPresentation.h"
#include "loot/tiles/RewardList.h"
#include "mail/MailManager.h"

COMPONENT(LetterView);

void LetterView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, senderText, timeText, bodyText, RewardsGroup, rewardGrid);
}

void LetterView::Show(MailPtr letter) {
    mail = std::move(letter);
    for (const Ref<Label> label : {senderText, bodyText}) label->SetRichText(!mail->IsFromPlayer());
    senderText->SetText(mail->GetSender());
    bodyText->SetText(mail->GetBody());
    ShowTime();
    RewardsGroup->SetActive(mail->HasReward());
    rewardGrid->Clear();
    for (const RewardEntry& reward : mail->GetRewardList()) rewardGrid->Add(reward)->SetCheck(mail->isClaimed);
}

void LetterView::OnFrame() {
    if (mail && QZUtils::EpochTime() / 60 != shownMinute) ShowTime();
}

void LetterView::ShowTime() {
    shownMinute = QZUtils::EpochTime() / 60;
    timeText->SetText(mail->GetAge());
}

Routine LetterView::Claim() {
    const auto taken = std::make_shared<std::vector<RewardEntry>>();
    const std::vector<MailPtr> letters(1, mail);
    // The counters keep still until the letter has been emptied before the player's eyes.
    const Ref<TopMenuController> topBar = TopMenuController::Instance();
    const Hold counters = topBar ? topBar->HoldCounters() : Hold();
    if (topBar) topBar->SetOverrideFromTransform(rewardGrid->GetTransform().GetPosition());
    co_await MailManager::Instance()->ClaimRewards(letters, taken);
    for (const Ref<RewardListItem> item : rewardGrid->items) item->SetCheck(mail->isClaimed);
    const RoutineHandle presentation = RewardPresentation::Start(*taken);
    co_await EndOf(presentation);
}
