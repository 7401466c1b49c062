#include "modes/pvp/FamePrizes.h"

#include "mail/MailManager.h"
#include "profile/StackCountManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

Routine ClaimFamePrize(std::shared_ptr<MailData> letter, Completion claimed) {
    const auto taken = std::make_shared<std::vector<RewardEntry>>();
    const std::vector<MailPtr> letters{letter};
    co_await MailManager::Instance()->ClaimRewards(letters, taken);
    if (taken->empty()) co_return claimed.Fail();
    claimed.Done();
    UIManager::Instance()->QueuePush("frontEnd_mailRewardEarned", ScreenInfo().Add("Rewards", *taken));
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
    for (const MailPtr& letter : mail->GetFamePrizes()) letters.emplace(letter->GetReason()->fameRequired, letter);
    return letters;
}

void FamePrizes::Claim(std::shared_ptr<MailData> letter, Completion claimed) {
    UIManager::Instance()->StartRoutine(ClaimFamePrize(std::move(letter), std::move(claimed)));
}
