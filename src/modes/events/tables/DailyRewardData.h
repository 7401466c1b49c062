#pragma once

#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"

struct DailyRewardEntry {
    std::vector<RewardEntry> RewardEntries;
    /// The calendar shows it in place of the day's other rewards.
    bool Featured = false;
};

/// What a player gets who has come on so many days in a row. The first day is 0.
class DailyRewardData : public LoadableData {
public:
    std::vector<DailyRewardEntry> DailyRewardEntries;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);

    std::vector<RewardEntry> GetRewards() const;
    /// The featured ones, or else all.
    std::vector<RewardEntry> GetShownRewards() const;
};

/// A row with the id "^" continues the day above it.
class DailyRewardDataManager : public DataManager<DailyRewardDataManager, DailyRewardData> {
public:
    /// After this many days, the calendar turns over.
    static constexpr int daysAWeek = 7;

    DailyRewardDataManager();

    /// Null for a day that the table does not hold.
    const DailyRewardData* GetRewardData(int dayCount) const { return GetData(std::to_string(dayCount), AllowNull); }
    /// After the table's last day, its last week begins again.
    int GetDayAfter(int dayCount) const;

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
