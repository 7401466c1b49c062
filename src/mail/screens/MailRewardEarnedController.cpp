#include "engine/templates/Fields.h"
#include "loot/rules/RewardLists.h"
#include "loot/tiles/RewardList.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Sums up the parameter "Rewards".
class MailRewardEarnedController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, RewardGrid);
    }

    Routine PushRoutine(ScreenInfo info) override {
        RewardGrid->Clear();
        const std::vector<RewardEntry> rewards = RewardCombine::SumKept(info.Get<std::vector<RewardEntry>>("Rewards"));
        for (const RewardEntry& reward : rewards) RewardGrid->Add(reward);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<RewardList> RewardGrid;
};

ScreenInfo MakeMailRewardEarnedSample() {
    MakeSamplePlayer();
    std::vector<RewardEntry> rewards;
    for (const char* reward : {"HardCurrency:20", "SoftCurrency:500", "HealthPack:2", "PremiumGachaToken:1"})
        rewards.emplace_back(reward);
    return ScreenInfo().Add("Rewards", rewards);
}

}  // namespace

SCREEN("frontEnd_mailRewardEarned", MailRewardEarnedController, MakeMailRewardEarnedSample);
