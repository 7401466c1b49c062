#include "core/text/QelLocalization.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/ItemManager.h"
#include "profile/RankupRewardNoticeNode.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// One reward of the new rank, with its name below it.
class RankupRewardTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, item, label);
    }

    void Show(const RewardEntry& reward) {
        ItemManager::Instance()->PopulateItemPanel(item, reward);
        label->SetText(reward.GetItemName());
    }

private:
    Ref<SceneObject> item;
    Ref<Label> label;
};

/// Celebrates the rank of its parameter "new_level". It opens on the rank before, which turns into the new one once
/// the popup stands.
class PlayerRankupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, rankText, descriptionText, rewardsCaption, tileTemplate, tileGrid, rankUpPresentTween, confetti);
    }

    Routine PushRoutine(ScreenInfo info) override {
        newRank = info.Get<int>(RankupRewardNoticeNode::newLevelKey);
        Populate(info.TryGet<int>(RankupRewardNoticeNode::newsRankKey));
        co_await PopupContentScreen::PushRoutine(info);
    }

    void PostTween() override {
        PopupContentScreen::PostTween();
        if (std::exchange(hasRisen, true)) return;
        rankText->SetText(std::to_string(newRank));
        rankUpPresentTween->Play();
        confetti->SetActive(true);
    }

private:
    void Populate(int newsRank) {
        rankText->SetText(std::to_string(newRank - 1));
        const PlayerRankRewardsDataManager& ranks = PlayerRankRewardsDataManager::Instance();
        if (const PlayerRankRewardsData* news = ranks.GetRewardData(newsRank))
            descriptionText->SetText(QelLocalization::Get(news->Description));
        const PlayerRankRewardsData* rank = ranks.GetRewardData(newRank);
        if (!rank || rank->Rewards.empty()) return;
        rewardsCaption->SetActive(true);
        for (const RewardEntry& reward : rank->Rewards) tileTemplate.Instantiate(tileGrid)->Show(reward);
    }

    Ref<Label> rankText;
    Ref<Label> descriptionText;
    Ref<SceneObject> rewardsCaption;
    TemplateRef<RankupRewardTile> tileTemplate;
    Ref<SceneObject> tileGrid;
    Ref<UITweenController> rankUpPresentTween;
    Ref<SceneObject> confetti;

    int newRank = 0;
    bool hasRisen = false;
};

ScreenInfo MakeSample() {
    return ScreenInfo().Add(RankupRewardNoticeNode::newLevelKey, 10).Add(RankupRewardNoticeNode::newsRankKey, 10);
}

}  // namespace

COMPONENT(RankupRewardTile);
SCREEN("all_player_levelup", PlayerRankupController, MakeSample);
