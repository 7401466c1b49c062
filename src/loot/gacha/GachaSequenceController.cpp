#include "loot/gacha/GachaSequenceController.h"

#include "loot/rules/GachaRevealPlan.h"
#include "profile/inventory/GRResourceData.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr char sequenceName[] = "frontEnd_gacha_sequence";
constexpr char resultName[] = "frontEnd_gacha_result";

}  // namespace

// The plan is made at once, before the superstars of new posters join the roster.
void GachaSequenceController::Show(std::vector<RewardEntry> rewards, const GachaEventStatus& event, Completion closed) {
    const auto plan = std::make_shared<const GachaRevealPlan>(std::move(rewards), GRResourceData::Current());
    if (plan->items.empty()) return closed.Done();
    const Completion seen([plan, name = event.Event->Name, closed](Outcome outcome) {
        if (outcome != Outcome::Done || plan->items.size() == 1) return closed.Finish(outcome);
        ScreenInfo info = ScreenInfo().Add("rewards", plan->GetRewards()).Add("gachaName", name);
        info.AddPopRoutineCallback([closed] { closed.Done(); });
        UIManager::Instance()->QueuePush(resultName, info);
    });
    UIManager::Instance()->QueuePush(sequenceName,
                                     ScreenInfo().Add("plan", plan).Add("event", event.Event).Add("callback", seen));
}

bool GachaSequenceController::IsSequenceActive() {
    return static_cast<bool>(UIManager::Instance()->GetScreen(sequenceName));
}
