#pragma once

#include <string_view>

#include "core/Neighbour.h"
#include "modes/events/tables/GameAchievementData.h"

/// The achievements of the platform's games service, which count what the player has done.
class IAchievements {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual void SetAchievement(AchievementConditionType, int /*count*/) {}
    virtual void SetCurrencyAchievement(std::string_view /*currencyId*/, int /*change*/) {}
    virtual void CheckLeagueProgressAchievement() {}
};
