#pragma once

#include <string_view>

#include "core/Neighbour.h"

enum class AchievementConditionType {
    Win_PVE = 4,
    Roster_Size = 8,
    Player_Level = 9,
    Win_PVP = 10,
    Daily_Win_PVE = 12
};

/// The achievements, which count what the player has done.
class IAchievements {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual void SetAchievement(AchievementConditionType, int /*count*/) {}
    virtual void SetCurrencyAchievement(std::string_view /*currencyId*/, int /*change*/) {}
    virtual void CheckLeagueProgressAchievement() {}
    /// Counts the quest for the faction's milestone, if it is that of a boss.
    virtual void CheckPVE_FactionMS(std::string_view /*questId*/) {}
};
