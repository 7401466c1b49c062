#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/tiles/PrizeGrid.h"
#include "story/compendium/SampleCompendium.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows the "Rewards" of the finished "quest".
class QuestRewardsPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, questTitle, prizes);
    }

    Routine PushRoutine(ScreenInfo info) override {
        questTitle->SetTemplateText(info.Get<const QuestData*>("quest")->QuestTitle);
        prizes->Show(info.Get<std::vector<RewardEntry>>("Rewards"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Label> questTitle;
    Ref<PrizeGrid> prizes;
};

ScreenInfo MakeQuestRewardsSample() {
    MakeCompendiumSample();
    const std::vector<RewardEntry> rewards{RewardEntry("SoftCurrency:2500"), RewardEntry("PremiumGachaToken:1")};
    return ScreenInfo().Add("Rewards", rewards).Add("quest", QuestDataManager::Instance().GetData("Q_Story_1_3"));
}

}  // namespace

SCREEN("story_quest_rewards", QuestRewardsPopup, MakeQuestRewardsSample);
