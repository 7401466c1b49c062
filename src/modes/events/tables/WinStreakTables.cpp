#include "modes/events/tables/WinStreakTables.h"

#include <algorithm>

#include "core/params/TuningRows.h"
#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "engine/base/Log.h"

TABLE(WinStreakLevelsDataManager);
TABLE(WinStreakEventsDataManager);
TABLE(WinStreakNotificationsDataManager);
TABLE(WinStreakParams);

void WinStreakLevelsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "streakLevelID", "");
    TierIcon = QZUtils::LoadString(row, "tierIcon", "");
    AutoPopUpOnMainMenu = QZUtils::LoadBool(row, "autoPopUpOnMainMenu", false);
    TierBoostsString = QZUtils::LoadString(row, "tierBoosts", "");
    for (const std::string& boost : SplitTrimmed(TierBoostsString, ',')) {
        const std::vector<std::string> parts = SplitTrimmed(boost, ':');
        if (parts[0].empty()) continue;
        TierBoostDatas.push_back(
            {parts[0], parts.size() > 1 ? QZUtils::TryParseInvariant<int>(parts[1]).value_or(0) : 1});
    }
}

void WinStreakEventsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "eventID", "");
    Schedule = {.startTime = QZUtils::LoadDateTime(row, "startDatetime"),
                .durationInHours = static_cast<float>(QZUtils::LoadInt(row, "durationInHours", 0)),
                .recurrence = QZUtils::LoadRecurrence(row, "recurrence"),
                .endTime = QZUtils::LoadDateTime(row, "endDatetime")};
    MinLevel = QZUtils::LoadInt(row, "minLevel", -1);
    MaxLevel = QZUtils::LoadInt(row, "maxLevel", -1);
    for (const std::string& id : SplitTrimmed(QZUtils::LoadString(row, "streakLevelIDs", ""), ',')) {
        if (!id.empty()) StreakLevelIDs.push_back(FindReferencedRow<WinStreakLevelsDataManager>(*this, id));
    }
    for (const std::string& wins : SplitTrimmed(QZUtils::LoadString(row, "neededToLevelup", ""), ',')) {
        const std::optional<int> count = QZUtils::TryParseInvariant<int>(wins);
        if (!count || *count < 1) Throw("key \"neededToLevelup\": a tier takes at least one win, not \"{}\"", wins);
        NeededToLevelup.push_back(*count);
    }
}

bool WinStreakEventsData::InLevelRange(int level) const {
    return (MinLevel < 0 || level >= MinLevel) && (MaxLevel < 0 || level <= MaxLevel);
}

int WinStreakEventsData::GetStreakLevel(int wins) const {
    int level = 0;
    while (level < std::ssize(StreakLevelIDs) && GetNumWinsToObtainStreakLevel(level + 1) <= wins) ++level;
    return level;
}

int WinStreakEventsData::GetNumWinsToObtainStreakLevel(int streakLevel) const {
    int wins = 0;
    for (int level = 0; level < streakLevel; ++level)
        wins += NeededToLevelup[std::min<size_t>(level, NeededToLevelup.size() - 1)];
    return wins;
}

const WinStreakLevelsData* WinStreakEventsData::GetTier(int streakLevel) const {
    return streakLevel > 0 && streakLevel <= std::ssize(StreakLevelIDs) ? StreakLevelIDs[streakLevel - 1] : nullptr;
}

WinStreakEventsDataManager::WinStreakEventsDataManager() : DataManager("db_WinStreakEvents.json") {
    AddDependency(WinStreakLevelsDataManager::Instance());
}

std::optional<WinStreakEventsDataManager::Scheduled> WinStreakEventsDataManager::GetCurrentScheduledWinStreak(
    int playerLevel) const {
    for (const WinStreakEventsData* event : GetDatabase()) {
        const auto window = event->Schedule.InRecurrentTimeWindow(QZUtils::ServerTimeUtc());
        if (window && event->InLevelRange(playerLevel)) return Scheduled{event, *window};
    }
    return std::nullopt;
}

std::optional<WinStreakEventsDataManager::Scheduled> WinStreakEventsDataManager::GetNextStartingWinStreak(
    int playerLevel) const {
    std::optional<Scheduled> next;
    for (const WinStreakEventsData* event : GetDatabase()) {
        const auto window = event->Schedule.GetNextRecurrentTimeWindow(QZUtils::ServerTimeUtc());
        if (!window || !event->InLevelRange(playerLevel)) continue;
        if (!next || window->start < next->window.start) next = Scheduled{event, *window};
    }
    return next;
}

void WinStreakNotifcationsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    NotificationText = QZUtils::LoadString(row, "NotificationText", "");
    HoursBefore = QZUtils::LoadInt(row, "HoursBefore", 0);
    AtEnd = QZUtils::LoadBool(row, "AtEnd", false);
}

void WinStreakParams::ParseRows(const JsonArray& jsonRows) {
    TuningRows tuning;
    ForEachRow(jsonRows, [&](const JsonObject& row) { tuning.Add(row); });
    showsAtStart = tuning.Read("ShowAutoPopUpOnEnterEvent", false);
}
