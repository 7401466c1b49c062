/*
 * Finds the letters that hold fame rewards, counts them for the PvP badge and claims them one at a
 * time. Claim starts a routine on the UIManager, which waits for the mail to be claimed, reports
 * the outcome and then presents the rewards. Without a MailManager, Find returns an empty map and
 * the badge counts 0.
 */
#include "modes/pvp/FamePrizes.h"

#include "engine/scene/Transform.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/RewardPresentation.h"
#include "mail/MailManager.h"
#include "profile/StackCountManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

Routine ClaimFamePrize(std::shared_ptr<MailData> letter, Ref<SceneObject> source, Completion claimed) {
    const Ref<TopMenuController> topBar = TopMenuController::Instance();
    // The position is read before the wait, so the source needn't last until the answer.
    if (topBar) topBar->SetOverrideFromTransform(source->GetTransform().GetPosition());
    const auto taken = std::make_shared<std::vector<RewardEntry>>();
    const std::vector<MailPtr> letters{letter};
    co_await MailManager::Instance()->ClaimRewards(letters, taken);
    // The claim reports through this list, and an empty one counts as failure.
    if (taken->empty()) co_return claimed.Fail();
    claimed.Done();
    if (taken->size() == 1)
        RewardPresentation::Start(*taken);
    else
        RewardPresentation::StartWithPopup("frontEnd_mailRewardEarned", ScreenInfo().Add("Rewards", *taken));
}

int CountFamePrizes() {
    const Ref<MailManager> mail = MailManager::Instance();
    return mail ? static_cast<int>(mail->GetFamePrizes().size()) : 0;
}
BADGE(Stack_PVP, CountFamePrizes);

}  // namespace

FamePrizes::Letters FamePrizes::Find() {
    Letters letters;
    const Ref<MailManager> mail = MailManager::Instance();
    if (!mail) return letters;
    // The map sorts by required fame, and emplace keeps the first of two letters with the same
    // value.
    for (const MailPtr& letter : mail->GetFamePrizes()) letters.emplace(letter->GetReason()->fameRequired, letter);
    return letters;
}

void FamePrizes::Claim(std::shared_ptr<MailData> letter, Ref<SceneObject> source, Completion claimed) {
    UIManager::Instance()->StartRoutine(ClaimFamePrize(std::move(letter), source, std::move(claimed)));
}
