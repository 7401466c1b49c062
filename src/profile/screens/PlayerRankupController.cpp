/*
 * Fills a popup with the step from an old rank to a new one and plays the rise afterwards.
 * PushRoutine reads the ranks and fills in texts and prizes before it hands over to the base
 * class. PostTween then swaps in the new rank, which was kept in a field since the push, and
 * starts the tween and the confetti.
 */
#include "core/text/QelLocalization.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/RankupRewardNoticeNode.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "profile/tiles/PrizeGrid.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Celebrates the rank of its parameter "new_level" with all that the player has won since "old_level". It opens on the
/// old rank, which turns into the new one once the popup stands.
class PlayerRankupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, rankText, descriptionText, rewardsCaption, prizeGrid, rankUpPresentTween, confetti);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // This must come before Populate, which gets the old rank as an argument but reads the new
        // one from this field.
        newRank = info.Get<int>(RankupRewardNoticeNode::newLevelKey);
        Populate(info.Get<int>(RankupRewardNoticeNode::oldLevelKey),
                 info.TryGet<int>(RankupRewardNoticeNode::newsRankKey));
        co_await PopupContentScreen::PushRoutine(info);
    }

    void PostTween() override {
        PopupContentScreen::PostTween();
        // The exchange returns the earlier value, so the first call goes on and a later one stops
        // here instead of celebrating again.
        if (std::exchange(hasRisen, true)) return;
        rankText->SetText(std::to_string(newRank));
        rankUpPresentTween->Play();
        confetti->SetActive(true);
    }

private:
    void Populate(int oldRank, int newsRank) {
        rankText->SetText(std::to_string(oldRank));
        const PlayerRankRewardsDataManager& ranks = PlayerRankRewardsDataManager::Instance();
        // A rank without a row gives null, and the description then keeps the text that it had.
        if (const PlayerRankRewardsData* news = ranks.GetRewardData(newsRank))
            descriptionText->SetText(QelLocalization::Get(news->Description));
        // The old rank's own rewards are left out: from 7 to 10 the sum covers the ranks 8, 9 and
        // 10.
        const std::vector<RewardEntry> rewards = ranks.SumRewards(oldRank, newRank);
        rewardsCaption->SetActive(!rewards.empty());
        prizeGrid->Show(rewards);
    }

    Ref<Label> rankText;
    Ref<Label> descriptionText;
    Ref<SceneObject> rewardsCaption;
    Ref<PrizeGrid> prizeGrid;
    Ref<UITweenController> rankUpPresentTween;
    Ref<SceneObject> confetti;

    int newRank = 0;
    bool hasRisen = false;
};

ScreenInfo MakePlayerRankupSample() {
    return ScreenInfo()
        .Add(RankupRewardNoticeNode::oldLevelKey, 7)
        .Add(RankupRewardNoticeNode::newLevelKey, 10)
        .Add(RankupRewardNoticeNode::newsRankKey, 10);
}

}  // namespace

SCREEN("all_player_levelup", PlayerRankupController, MakePlayerRankupSample);
