#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "mail/tiles/LetterView.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/tiles/PrizeGrid.h"
#include "story/compendium/SampleCompendium.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows the "Rewards" of the finished "quest". Shards then fill the bars of their wrestlers.
class QuestRewardsPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, questTitle, prizes);
        ACTIONS(f, OnClickOK);
    }

    Routine PushRoutine(ScreenInfo info) override {
        rewards = info.Get<std::vector<RewardEntry>>("Rewards");
        questTitle->SetTemplateText(info.Get<const QuestData*>("quest")->QuestTitle);
        prizes->Show(rewards);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Routine OnClickOK() {
        co_await LetterView::Present(rewards);
        CloseScreen();
    }

    Ref<Label> questTitle;
    Ref<PrizeGrid> prizes;

    std::vector<RewardEntry> rewards;
};

ScreenInfo MakeQuestRewardsSample() {
    MakeCompendiumSample();
    const std::vector<RewardEntry> rewards{RewardEntry("SoftCurrency:2500"), RewardEntry("PremiumGachaToken:1")};
    return ScreenInfo().Add("Rewards", rewards).Add("quest", QuestDataManager::Instance().GetData("Q_Story_1_3"));
}

}  // namespace

SCREEN("story_quest_rewards", QuestRewardsPopup, MakeQuestRewardsSample);
