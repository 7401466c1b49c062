#pragma once

#include "ui/framework/notices/UIScreenNoticeNode.h"

/// Carries a rank-up through the notice queue. When its turn comes it opens the rank-up popup, and lasts as long as
/// that does.
class RankupRewardNoticeNode : public UIScreenNoticeNode {
public:
    /// The popup's parameter.
    static constexpr char newLevelKey[] = "new_level";

    explicit RankupRewardNoticeNode(int level)
        : UIScreenNoticeNode("all_player_levelup", ScreenInfo().Add(newLevelKey, level)) {}

    /// Queues the popup. During the first-time flow it also adds the rank's rewards to the local inventory.
    static void Show(int newRank);
    static void CreateRankupRewardNotice(int level);
    static void AddRewardForFTUE(int newRank);
};
