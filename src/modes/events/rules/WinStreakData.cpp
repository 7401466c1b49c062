#include "modes/events/rules/WinStreakData.h"

#include "core/json/FieldReaders.h"

// The save's dates have no zone.
JsonObject WinStreakData::ToDict() const {
    std::string start = QZUtils::ToIsoText(CurrentStreakStartTime);
    start.pop_back();
    return {{"CurrentWinStreakID", CurrentWinStreakID},
            {"HighestStreakLevelDisplayed", HighestStreakLevelDisplayed},
            {"CurrentStreakStartTime", std::move(start)},
            {"StreakReset", StreakReset}};
}

void WinStreakData::LoadFromDict(const JsonObject& section) {
    CurrentWinStreakID = QZUtils::LoadString(section, "CurrentWinStreakID");
    HighestStreakLevelDisplayed = QZUtils::LoadInt(section, "HighestStreakLevelDisplayed");
    CurrentStreakStartTime = QZUtils::LoadDateTime(section, "CurrentStreakStartTime");
    StreakReset = QZUtils::LoadInt(section, "StreakReset", 0);
}
