#include "profile/tables/PlayerRankRewardsData.h"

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

bool PlayerRankRewardsDataManager::IsModeUnlocked(std::string_view mode, int playerRank) const {
    const PlayerRankRewardsData* rank = Find([mode](const PlayerRankRewardsData& row) { return row.Unlock == mode; });
    return rank && GetIndex(rank) < playerRank;
}
