#include "loot/RewardEvents.h"

#include "engine/scene/World.h"
#include "services/analytics/AnalyticsTime.h"
#include "services/analytics/GRAnalyticsManager.h"

namespace Analytics {
namespace {

struct SimTally {
    std::optional<SimBattle> run;
    /// Entry k counts the fights that looted more than k items of the quest's list.
    std::array<int, 10> lootCounts{};
};

}  // namespace

void TrackChestOpen(std::string_view gachaEventId, AnalyticsChestType chestType) {
    GRAnalyticsManager::Instance()->TrackEvent(
        "open_chest", {{"gacha_event_id", gachaEventId}, {"chest_type", GetEnumName(chestType)}});
}

void TrackSocialLike(std::string_view eventFeedId, std::string_view postId) {
    GRAnalyticsManager::Instance()->TrackEvent("social_like", {{"event_feed_id", eventFeedId}, {"post_id", postId}});
}

void TrackInfiniteHearts(int quantity, DateTime startTime) {
    GRAnalyticsManager::Instance()->TrackEvent("infinite_hearts",
                                               {{"quantity", quantity}, {"start_time", FormatTime(startTime)}});
}

void StartSimBattle(SimBattle run) {
    WorldService<SimTally>() = {std::move(run)};
}

void UpdateSimBattleResult(std::span<const RewardEntry> rewards) {
    SimTally& tally = WorldService<SimTally>();
    if (!tally.run) return;
    size_t looted = 0;
    for (const RewardEntry& reward : rewards) {
        if (looted < tally.lootCounts.size() && tally.run->lootRewards.IsContainsID(reward.GetItemID()))
            ++tally.lootCounts[looted++];
    }
}

void TrackSimBattle(std::string_view battleId) {
    const auto [run, lootCounts] = std::exchange(WorldService<SimTally>(), {});
    if (!run) return;
    JsonObject parameters{{"map_name", run->questId},
                          {"concurrent_sims", run->simCount},
                          {"mastery_number", run->difficulty},
                          {"mode", run->isFightCard     ? "Invasion"
                                   : run->isLimitedTime ? "Limited Time Quest"
                                                        : "PvE"},
                          {"transaction_id", battleId}};
    for (size_t i = 0; i < lootCounts.size() && lootCounts[i] > 0; ++i)
        parameters[fmt::format("loot_box{}_opens", i + 1)] = lootCounts[i];
    GRAnalyticsManager::Instance()->TrackEvent("battle_sim", std::move(parameters));
}

}  // namespace Analytics
