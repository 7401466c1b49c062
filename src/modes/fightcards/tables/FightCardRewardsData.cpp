#include "modes/fightcards/tables/FightCardRewardsData.h"

TABLE(FightCardRewardsDataManager);

void FightCardRewardsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "RewardTierID");
    Tier = QZUtils::LoadInt(row, "Tier");
    MinTalent = QZUtils::LoadInt(row, "MinTalent", 0);
    MaxTalent = QZUtils::LoadInt(row, "MaxTalent", 0);
    for (int match = 1; row.contains(fmt::format("RewardTable_{}", match)); ++match) {
        const std::string reward = QZUtils::LoadString(row, fmt::format("RewardTable_{}", match));
        if (std::optional<RewardEntry> item = CreateRewardEntry(*this, reward)) Items.push_back(*item);
    }
}

FightCardRewardsDataManager::FightCardRewardsDataManager() : DataManager("db_FightCardRewards.json") {
    AddRewardTables(*this);
}

std::vector<const FightCardRewardsData*> FightCardRewardsDataManager::GetRewardsForID(std::string_view id) const {
    return FindAll([&](const FightCardRewardsData& tier) { return tier.ID == id; });
}
