#pragma once

#include "core/time/DateTime.h"
#include "engine/base/Hold.h"
#include "modes/events/IDailyReward.h"
#include "net/features/GameFeature.h"

/// Asks the server once a day for the player's daily reward, and shows it.
class DailyRewardManager : public GameFeature, public IDailyReward {
public:
    static Ref<DailyRewardManager> Instance() { return GameFeatureManager::Find<DailyRewardManager>(); }
    std::string_view GetFeatureId() const override { return "daily_rewards"; }

    /// Queues the request for the daily reward as a notice.
    void CheckDailyRewardNotification();
    bool IsInComingDailyRewards(std::string_view itemId, int days) const override;

    /// The top bar's counters stand still from before the request until the chest has been opened.
    void HoldCounters();
    /// The answer of the server. It names no rewards when none is due.
    void Receive(const JsonArray& dayAndRewards);

private:
    std::chrono::sys_days answeredDay{};
    Hold counters;
};
