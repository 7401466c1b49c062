/*
 * Announces a new rank and, while the first-time flow is not complete, also puts the rank's
 * rewards into the local inventory. After the flow, Show only creates the notice.
 */
#include "profile/RankupRewardNoticeNode.h"

#include "profile/inventory/GRResourceData.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "ui/framework/screens/ITutorial.h"

void RankupRewardNoticeNode::Show(int newRank) {
    CreateRankupRewardNotice(newRank - 1, newRank, newRank);
    if (!Neighbour<ITutorial>().IsFTUEComplete()) AddRewardForFTUE(newRank);
}

void RankupRewardNoticeNode::CreateRankupRewardNotice(int oldLevel, int level, int newsRank) {
    std::make_shared<RankupRewardNoticeNode>(oldLevel, level, newsRank)
        ->PopulateAndContinue({.ID = "RankupReward_Display"});
}

void RankupRewardNoticeNode::AddRewardForFTUE(int newRank) {
    // The rewards are looked up under the rank being left: reaching rank 5 asks the table for 4.
    // Without an entry nothing is added.
    const PlayerRankRewardsData* rank = PlayerRankRewardsDataManager::Instance().GetData(newRank - 1);
    if (!rank) return;
    const GRAnalyticsTransaction transaction("rewards", "tutorial");
    for (const RewardEntry& reward : rank->Rewards) {
        GRResourceData::Current().AddRewardInventoryItemLocal(reward, transaction, true);
    }
}
