#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Sums up the parameter "Rewards". With "areFromLetters" it also says how many the player's letters have held.
class MailRewardEarnedController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, SubTitle, RewardGrid);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const auto rewards = info.Get<std::vector<RewardEntry>>("Rewards");
        if (info.TryGet<bool>("areFromLetters"))
            SubTitle->SetText(FillText("!!MAIL_REWARDSCLAIMED_AMOUNT", {rewards.size()}));
        RewardGrid->Clear();
        for (const RewardEntry& reward : rewards) RewardGrid->Add(reward);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Label> SubTitle;
    Ref<RewardList> RewardGrid;
};

ScreenInfo MakeMailRewardEarnedSample() {
    MakeSamplePlayer();
    std::vector<RewardEntry> rewards;
    for (const char* reward : {"HardCurrency:20", "SoftCurrency:500", "HealthPack:2", "PremiumGachaToken:1"})
        rewards.emplace_back(reward);
    return ScreenInfo().Add("Rewards", rewards).Add("areFromLetters", true);
}

}  // namespace

SCREEN("frontEnd_mailRewardEarned", MailRewardEarnedController, MakeMailRewardEarnedSample);
