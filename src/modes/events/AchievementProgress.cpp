#include "modes/events/AchievementProgress.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "modes/events/tables/GameAchievementData.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"

namespace {

/// The arguments are a difficulty and the ids of leagues.
int GetLeaguePercent(const GameAchievementData& row) {
    float sum = 0;
    int count = 0;
    for (size_t i = 1; i < row.ConditionArgs.size(); ++i) {
        const LeagueData* league = LeagueDataManager::Instance().GetData(row.ConditionArgs[i], AllowNull);
        if (!league) continue;
        const int difficulty = QZUtils::TryParseInvariant<int>(row.ConditionArgs[0]).value_or(0);
        sum += Campaign::Progress().LeagueQuestCompRate(difficulty, league).GetRate();
        ++count;
    }
    return count == 0 ? 0 : static_cast<int>(sum / static_cast<float>(count) * 100);
}

int CountProgress(const GameAchievementData& row) {
    const PlayerTrackers& trackers = GRPlayerData::Current().Trackers;
    if (row.Accumulate) return trackers.GetAccumulatedExperience(row.ID);
    if (trackers.IsExperienced(row.ID)) return row.ConditionCount;
    switch (row.Condition) {
    case AchievementConditionType::Player_Level: return GRPlayerData::Current().currentLevel;
    case AchievementConditionType::Roster_Size: return GRResourceData::Current().Wrestlers.size();
    case AchievementConditionType::LeagueProgress: return GetLeaguePercent(row);
    default: return 0;
    }
}

}  // namespace

void ClearDailyAchievements() {
    constexpr char dayKey[] = "DailyAchievements";
    PlayerTrackers& trackers = GRPlayerData::Current().Trackers;
    const DateTime dayStart = QZUtils::ServerTimeUtc() - std::chrono::hours(MiscParams::DailyMissionResetTimeInUTC());
    const auto day = static_cast<int>(std::chrono::floor<std::chrono::days>(dayStart).time_since_epoch().count());
    if (trackers.GetAccumulatedExperience(dayKey) == day) return;
    trackers.SetExperience(dayKey, day);
    for (const GameAchievementData* row : GameAchievementDataDataManager::Instance().GetDatabase()) {
        if (row->IsDaily) trackers.ClearExperience(row->ID);
    }
}

int GetAchievementProgress(const GameAchievementData& row) {
    return std::min(CountProgress(row), row.ConditionCount);
}
