/*
 * Reads the daily rewards, where one day may span several table rows, and works out which day
 * follows another. ParseRows opens a day and hands its rows to AddRow, which turns each into one
 * entry; the two getters then flatten or pick from those entries.
 */
#include "modes/events/tables/DailyRewardData.h"

TABLE(DailyRewardDataManager);

void DailyRewardData::AddRow(const JsonObject& row) {
    DailyRewardEntry& entry = DailyRewardEntries.emplace_back();
    entry.Featured = QZUtils::LoadBool(row, "Featured", false);
    for (const char* key : {"Reward1", "Reward2", "Reward3", "Reward4"}) {
        // An empty or unknown reward cell yields nothing and is skipped, so an entry may hold
        // fewer than four rewards.
        if (auto reward = CreateRewardEntry(*this, QZUtils::LoadString(row, key, "")))
            entry.RewardEntries.push_back(std::move(*reward));
    }
}

std::vector<RewardEntry> DailyRewardData::GetRewards() const {
    std::vector<RewardEntry> rewards;
    for (const DailyRewardEntry& entry : DailyRewardEntries)
        rewards.insert(rewards.end(), entry.RewardEntries.begin(), entry.RewardEntries.end());
    return rewards;
}

std::vector<RewardEntry> DailyRewardData::GetShownRewards() const {
    const auto featured = std::ranges::find_if(DailyRewardEntries, &DailyRewardEntry::Featured);
    // The first featured row wins; later featured rows of the same day are not shown.
    return featured == DailyRewardEntries.end() ? GetRewards() : featured->RewardEntries;
}

DailyRewardDataManager::DailyRewardDataManager() : DataManager("db_DailyReward.json") {
    AddRewardTables(*this);
}

int DailyRewardDataManager::GetDayAfter(int dayCount) const {
    const int next = dayCount + 1;
    // With days 0 to 27 in the table, day 27 leads to 28, which is missing, so the result is 21.
    // Below 7 the next day is returned even without a row, which keeps the result from going
    // negative.
    return GetRewardData(next) || next < daysAWeek ? next : next - daysAWeek;
}

void DailyRewardDataManager::ParseRows(const JsonArray& jsonRows) {
    DailyRewardData* day = nullptr;
    ForEachRow(jsonRows, [&](const JsonObject& row) {
        std::string id = QZUtils::LoadString(row, "ID", "");
        // The very first row opens a day even if its id is "^", since there is none above it.
        if (!day || id != "^") {
            auto added = std::make_unique<DailyRewardData>();
            day = added.get();
            day->ID = std::move(id);
            AddToDatabase(std::move(added), row);
        }
        day->AddRow(row);
    });
}
