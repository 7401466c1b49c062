#pragma once

#include <span>

#include "core/time/DateTime.h"
#include "core/util/NamedEnum.h"
#include "loot/rules/RewardLists.h"

NAMED_ENUM(AnalyticsChestType, None, Daily, Star, Gacha, Level, Drop);

// The analytics events for single rewards, and for the loot of simulated fights.
namespace Analytics {

void TrackChestOpen(std::string_view gachaEventId, AnalyticsChestType chestType);
void TrackSocialLike(std::string_view eventFeedId, std::string_view postId);
/// `quantity` is the time that was added to the boost.
void TrackInfiniteHearts(int quantity, DateTime startTime);

/// A run of simulated fights of one quest.
struct SimBattle {
    std::string questId;
    int simCount = 1;
    int difficulty = 0;
    bool isFightCard = false;
    bool isLimitedTime = false;
    RewardRangeList lootRewards = {};
};

/// It discards a run that was never reported.
void StartSimBattle(SimBattle run);
/// Counts the loot of one fight. Outside a run, this and `TrackSimBattle` do nothing.
void UpdateSimBattleResult(std::span<const RewardEntry> rewards);
/// Reports the run and ends it.
void TrackSimBattle(std::string_view battleId);

}  // namespace Analytics
