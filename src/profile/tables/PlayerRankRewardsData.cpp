/*
 * Reads what each player rank brings and answers questions across ranks. Rows are found by the
 * rank written as a text, so the highest rank comes from the ids and not from the number of rows.
 * SumRewards walks the ranks between two levels, and IsModeUnlocked goes the other way, from a
 * mode to its row.
 */
#include "profile/tables/PlayerRankRewardsData.h"

#include "loot/rules/RewardLists.h"

TABLE(PlayerRankRewardsDataManager);

void PlayerRankRewardsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "Level", "");
    Unlock = QZUtils::LoadString(row, "Unlocks", "");
    Description = QZUtils::LoadString(row, "Description", "");
    for (const std::string& text : SplitTrimmed(QZUtils::LoadString(row, "Rewards", ""), ',')) {
        if (auto reward = CreateRewardEntry(*this, text)) Rewards.push_back(std::move(*reward));
    }
}

PlayerRankRewardsDataManager::PlayerRankRewardsDataManager() : DataManager("db_PlayerRankRewards.json") {
    AddRewardTables(*this);
}

int PlayerRankRewardsDataManager::GetLastRank() const {
    int last = 0;
    for (const PlayerRankRewardsData* row : GetDatabase())
        last = std::max(last, QZUtils::ParseInvariantDefault<int>(row->ID));
    return last;
}

std::vector<RewardEntry> PlayerRankRewardsDataManager::SumRewards(int oldRank, int newRank) const {
    RewardCombine sum;
    // Ranks past the end of the table are not looked up. If the new rank is not above the old one,
    // the loop does not run and the list comes from an empty sum.
    const int lastRank = std::min(newRank, GetLastRank());
    for (int rank = oldRank + 1; rank <= lastRank; ++rank) {
        if (const PlayerRankRewardsData* row = GetRewardData(rank)) sum.AddRewards(row->Rewards);
    }
    return sum.GetList();
}

bool PlayerRankRewardsDataManager::IsModeUnlocked(std::string_view mode, int playerRank) const {
    const PlayerRankRewardsData* rank = Find([mode](const PlayerRankRewardsData& row) { return row.Unlock == mode; });
    // The row's place in the table is compared, not its id. With rows in rank order from 1 on and
    // places counted from 0, rank 5 has place 4, so its mode opens at player rank 5 and not at 4.
    return rank && GetIndex(rank) < playerRank;
}
