#pragma once

#include "ui/framework/notices/UIScreenNoticeNode.h"

/// Carries a rank-up through the notice queue. When its turn comes it opens the rank-up popup, and lasts as long as
/// that does.
class RankupRewardNoticeNode : public UIScreenNoticeNode {
public:
    /// The popup's parameters.
    static constexpr char newLevelKey[] = "new_level";
    static constexpr char newsRankKey[] = "news_of_rank";

    RankupRewardNoticeNode(int level, int newsRank)
        : UIScreenNoticeNode("all_player_levelup", ScreenInfo().Add(newLevelKey, level).Add(newsRankKey, newsRank)) {}

    /// Queues the popup. During the first-time flow it also adds the rank's rewards to the local inventory.
    static void Show(int newRank);
    /// With a `newsRank` the popup tells what that rank has brought, and shows no rewards, as none are handed out.
    static void CreateRankupRewardNotice(int level, int newsRank = 0);
    static void AddRewardForFTUE(int newRank);
};
