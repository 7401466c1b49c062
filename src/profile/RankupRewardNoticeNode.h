#pragma once

#include "ui/framework/notices/UIScreenNoticeNode.h"

/// Carries a rank-up through the notice queue. When its turn comes it opens the rank-up popup, and lasts as long as
/// that does.
class RankupRewardNoticeNode : public UIScreenNoticeNode {
public:
    /// The popup's parameters.
    static constexpr char oldLevelKey[] = "old_level";
    static constexpr char newLevelKey[] = "new_level";
    static constexpr char newsRankKey[] = "news_of_rank";

    RankupRewardNoticeNode(int oldLevel, int level, int newsRank)
        : UIScreenNoticeNode(
              "all_player_levelup",
              ScreenInfo().Add(oldLevelKey, oldLevel).Add(newLevelKey, level).Add(newsRankKey, newsRank)) {}

    /// Queues the popup. During the first-time flow it also adds the rank's rewards to the local inventory.
    static void Show(int newRank);
    /// The popup shows the rewards of all ranks after `oldLevel`, which came with the won levels, and the description
    /// of `newsRank`; 0 for none.
    static void CreateRankupRewardNotice(int oldLevel, int level, int newsRank);
    static void AddRewardForFTUE(int newRank);
};
