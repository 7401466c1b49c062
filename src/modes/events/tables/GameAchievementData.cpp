/*
 * Reads achievement rows, splitting the condition cell into a condition and its arguments and
 * giving defaults to what is left out.
 */
#include "modes/events/tables/GameAchievementData.h"

#include "core/json/EnumReaders.h"
#include "engine/base/Log.h"

TABLE(GameAchievementDataDataManager);

void GameAchievementData::Populate(const JsonObject& row) {
    constexpr std::string_view idToCome = "Need_Real_ID";
    ID = QZUtils::LoadString(row, "ID", "");
    // A cell such as "Currency:a,b" gives the condition Currency and the arguments "a" and "b". An
    // empty cell leaves the condition at None, while an unknown name is an error.
    const std::vector<std::string> condition = Split(QZUtils::LoadString(row, "Condition", ""), ':');
    if (!condition[0].empty()) {
        const auto named = QZUtils::TryParseEnum<AchievementConditionType>(condition[0]);
        if (!named) Throw("key \"Condition\": \"{}\" is none", condition[0]);
        Condition = *named;
    }
    if (condition.size() > 1) ConditionArgs = SplitTrimmed(condition[1], ',');
    // Without a count the goal is the largest int, not 0, which any report would meet.
    ConditionCount = QZUtils::LoadInt(row, "ConditionCount", std::numeric_limits<int>::max());
    // A percentage does not add up.
    Accumulate = Condition != AchievementConditionType::LeagueProgress && QZUtils::LoadBool(row, "Accumulate", true);
    IsDaily = QZUtils::LoadString(row, "ResetType", "") == "Daily";
    AchievementID = QZUtils::LoadString(row, "AchievementID_Google", "");
    // The placeholder id counts as having no id.
    if (AchievementID == idToCome) AchievementID.clear();
    Title = QZUtils::LoadString(row, "Title", "");
    Description = QZUtils::LoadString(row, "Description", "");
    Icon = QZUtils::LoadString(row, "Icon", "");
}
