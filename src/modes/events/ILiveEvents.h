#pragma once

#include <optional>
#include <string_view>

#include "core/Neighbour.h"
#include "core/json/Json.h"

enum class AchievementConditionType { Roster_Size = 8, Player_Level = 9 };

/// Live events, missions, achievements, win streaks and the daily reward.
class ILiveEvents {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual void OpenDailyReward() {}

    virtual void SetAchievement(AchievementConditionType, int /*count*/) {}
    virtual void SetCurrencyAchievement(std::string_view /*currencyId*/, int /*change*/) {}

    /// What is left of the player's calendar event of infinite hearts.
    virtual int GetInfiniteHeartsSecondsLeft() const { return 0; }

    virtual int GetMissionBadgeCount() const { return 0; }
    virtual int GetCurrentRBEStackCount() const { return 0; }
    /// None while no event of that category is known.
    virtual std::optional<int> GetCurrentCategoryRBEStackCount(std::string_view /*category*/) const { return {}; }

    /// Reads the running win streak from the player's profile message.
    virtual void LoadWinStreak(const JsonObject& /*profile*/) {}
};
