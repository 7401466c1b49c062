#pragma once

#include "ui/framework/notices/UIScreenNoticeNode.h"

/// Carries a rank-up through the notice queue. When its turn comes it opens the rank-up popup, and lasts as long as
/// that does.
class RankupRewardNoticeNode : public UIScreenNoticeNode {
public:
    /// The popup's parameters.
    static constexpr char newLevelKey[] = "new_level";
    static constexpr char hideRewardsKey[] = "hide_rewards";

    explicit RankupRewardNoticeNode(int level, bool hideRewards = false)
        : UIScreenNoticeNode("all_player_levelup",
                             ScreenInfo().Add(newLevelKey, level).Add(hideRewardsKey, hideRewards)) {}

    /// Queues the popup. During the first-time flow it also adds the rank's rewards to the local inventory.
    static void Show(int newRank);
    /// With `hideRewards` the popup shows none, for a rank-up that hands none out.
    static void CreateRankupRewardNotice(int level, bool hideRewards = false);
    static void AddRewardForFTUE(int newRank);
};
