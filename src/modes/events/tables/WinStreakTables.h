#pragma once

#include "core/tables/DataManager.h"
#include "core/time/RecurrentSchedule.h"

/// A tier of a win streak, with the power gems that it puts on the board of the next level.
class WinStreakLevelsData : public LoadableData {
public:
    struct TierBoostData {
        /// The name of a power gem, or "Power_ClearColor" for one of any colour.
        std::string BoostID;
        int BoostsCount = 0;
    };

    std::string TierIcon;
    /// Reaching the tier opens the streak's popup at home.
    bool AutoPopUpOnMainMenu = false;
    /// As in the table: "Power_ClearArea:2, Power_ClearColor:1".
    std::string TierBoostsString;
    std::vector<TierBoostData> TierBoostDatas;

    void Populate(const JsonObject& row) override;
};

class WinStreakLevelsDataManager : public DataManager<WinStreakLevelsDataManager, WinStreakLevelsData> {
public:
    WinStreakLevelsDataManager() : DataManager("db_WinStreakLevels.json") {}
};

/// An event in which levels that are won in a row raise the player's tier.
class WinStreakEventsData : public LoadableData {
public:
    RecurrentSchedule Schedule;
    // The levels of the players who take part. A negative one is no limit.
    int MinLevel = -1;
    int MaxLevel = -1;
    /// The lowest first.
    std::vector<const WinStreakLevelsData*> StreakLevelIDs;
    /// How many more wins each tier takes than the one below it. The last number also holds for all higher tiers.
    std::vector<int> NeededToLevelup;

    void Populate(const JsonObject& row) override;

    bool InLevelRange(int level) const;
    /// The tier that so many wins reach, from 1; 0 for none.
    int GetStreakLevel(int wins) const;
    int GetNumWinsToObtainStreakLevel(int streakLevel) const;
    /// Null for tier 0 and for one that the table of tiers lacks.
    const WinStreakLevelsData* GetTier(int streakLevel) const;
};

class WinStreakEventsDataManager : public DataManager<WinStreakEventsDataManager, WinStreakEventsData> {
public:
    struct Scheduled {
        const WinStreakEventsData* event = nullptr;
        TimeWindow window;
    };

    WinStreakEventsDataManager();

    // Both leave out the events in which a player of that level takes no part.

    std::optional<Scheduled> GetCurrentScheduledWinStreak(int playerLevel) const;
    std::optional<Scheduled> GetNextStartingWinStreak(int playerLevel) const;
};

/// A reminder that a win streak event begins or ends.
class WinStreakNotifcationsData : public LoadableData {
public:
    /// A text key.
    std::string NotificationText;
    int HoursBefore = 0;
    /// The hours count before the end of the event that runs, not before the start of the next one.
    bool AtEnd = false;

    void Populate(const JsonObject& row) override;
};

class WinStreakNotificationsDataManager
    : public DataManager<WinStreakNotificationsDataManager, WinStreakNotifcationsData> {
public:
    WinStreakNotificationsDataManager() : DataManager("db_WinStreakNotifications.json") {}
};

class WinStreakParams : public DataManager<WinStreakParams, DummyData> {
public:
    WinStreakParams() : DataManager("db_WinStreakParams.json") {}

    /// Whether the streak's popup opens by itself when the player first sees a new event.
    static bool ShowAutoPopUpOnEnterEvent() { return Instance().showsAtStart; }

private:
    void ParseRows(const JsonArray& jsonRows) override;
    void OnUnload() override { showsAtStart = false; }

    bool showsAtStart = false;
};
