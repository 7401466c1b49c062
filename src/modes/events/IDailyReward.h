#pragma once

#include <string_view>

#include "core/Neighbour.h"

/// The daily reward.
class IDailyReward {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Whether the daily rewards of so many days, from the next one on, hold the item.
    virtual bool IsInComingDailyRewards(std::string_view /*itemId*/, int /*days*/) const { return false; }
};
