#pragma once

#include <string_view>

#include "core/Neighbour.h"

/// The daily reward, which comes as a notice, or when the player asks for it.
class IDailyReward {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Queues the request for the daily reward as a notice.
    virtual void CheckDailyRewardNotification() {}
    /// Whether the daily rewards of so many days, from the next one on, hold the item.
    virtual bool IsInComingDailyRewards(std::string_view /*itemId*/, int /*days*/) const { return false; }
};
