/*
 * Queues opened bags and has one screen present them. Bags are pushed first, then OpenChestUi asks
 * for the screen. The callers' completions wait in `claims` until OnScreenLeft answers them
 * together and, after a good outcome, asks again for bags that are left.
 */
#include "inventory/chests/ChestManager.h"

#include "engine/scene/ComponentClass.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(ChestManager);

void ChestManager::PushBags(std::span<const GrabBagOpenData> items) {
    PushReassembledBags(GrabBagReassembled::ReassembleBags(items));
}

void ChestManager::PushReassembledBags(std::vector<GrabBagReassembled> bags) {
    std::ranges::move(bags, std::back_inserter(Chests));
}

void ChestManager::OpenChestUi(Completion claimed) {
    if (Chests.empty() && !isScreenWanted) return claimed.Done();
    claims.push_back(std::move(claimed));
    // While the screen is wanted, a further call only adds its claim: the exchange yields true and
    // no second screen is queued.
    if (std::exchange(isScreenWanted, true)) return;
    const Completion left(this, [this](Outcome outcome) { OnScreenLeft(outcome); });
    UIManager::Instance()->QueuePush("general_chest", ScreenInfo().Add("callback", left));
}

void ChestManager::OnScreenLeft(Outcome outcome) {
    isScreenWanted = false;
    // The flag is cleared and the claims are moved out first, so a completion that calls
    // OpenChestUi again files its claim for the next screen.
    for (const Completion& claimed : std::exchange(claims, {})) claimed.Finish(outcome);
    // Bags may have come after the screen had shown its summary.
    if (outcome == Outcome::Done) OpenChestUi();
}

void ChestManager::ShowOpenedChest(std::string_view gachaEventId, std::vector<RewardEntry> rewards, Completion closed) {
    const ScreenInfo info = ScreenInfo()
                                .Add("GachaEventID", gachaEventId)
                                .Add("RewardEntriesList", std::move(rewards))
                                .Add("AutoOpenChest", true)
                                .Add("callback", std::move(closed));
    // Whoever has won the chest waits for it, so it must not wait for a notice.
    const bool opensAtOnce = true;
    UIManager::Instance()->QueuePush("frontEnd_starchest_details", info, opensAtOnce);
}
