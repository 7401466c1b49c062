#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/Neighbour.h"
#include "core/json/Json.h"

class LevelRun;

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

    struct WinStreak {
        int totalWins = 0;
        /// The picture of the tier that is reached, and its power gems, as "Power_ClearArea:2". Below the first tier
        /// both are empty.
        std::string tierIcon;
        std::string tierBoosts;
    };

    /// Reads the running win streak from the player's profile message, or from the start or the end of a match.
    virtual void LoadWinStreak(const JsonObject& /*streak*/) {}
    virtual std::optional<WinStreak> GetRunningWinStreak() const { return {}; }
    /// Lets the running events score what happens in this level. It has not begun yet.
    virtual void FollowLevel(LevelRun&) {}
};
