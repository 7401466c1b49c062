#pragma once

#include <limits>

#include "core/tables/DataManager.h"
#include "engine/base/EnumNames.h"

/// What the game reports to the achievements.
enum class AchievementConditionType {
    None,
    Join_Alliance,
    Heal_Help,
    Login,
    Win_PVE,
    Currency,
    CurrencySpend,
    LeagueProgress,
    Roster_Size,
    Player_Level,
    Win_PVP,
    AwakenWrestler,
    Daily_Win_PVE,
    Daily_Heal_Help
};
ENUM_NAMES(AchievementConditionType, None, Join_Alliance, Heal_Help, Login, Win_PVE, Currency, CurrencySpend,
           LeagueProgress, Roster_Size, Player_Level, Win_PVP, AwakenWrestler, Daily_Win_PVE, Daily_Heal_Help);

/// An achievement of the platform's games service. The game itself shows those of db_RBEEvents.
class GameAchievementData : public LoadableData {
public:
    AchievementConditionType Condition = AchievementConditionType::None;
    /// The id of a currency, or a difficulty and the ids of leagues.
    std::vector<std::string> ConditionArgs;
    /// For leagues this is a percentage.
    int ConditionCount = std::numeric_limits<int>::max();
    /// Counts add up. Otherwise a single report must reach `ConditionCount`.
    bool Accumulate = true;
    /// It begins anew every day.
    bool IsDaily = false;
    /// The games service's own id for it. An achievement without one is only counted.
    std::string AchievementID;
    // The list of achievements shows these texts and this picture.
    std::string Title;
    std::string Description;
    std::string Icon;

    void Populate(const JsonObject& row) override;
};

class GameAchievementDataDataManager : public DataManager<GameAchievementDataDataManager, GameAchievementData> {
public:
    GameAchievementDataDataManager() : DataManager("db_Achievements.json") {}
};
