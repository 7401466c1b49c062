#include "loot/RewardManager.h"

#include "battle/fight/rules/LootTiers.h"
#include "battle/fight/rules/combat/BattleTeams.h"
#include "core/params/MiscParams.h"
#include "engine/scene/World.h"
#include "modes/pve/Campaign.h"
#include "net/protocol/FightRecords.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"

namespace {

size_t CountBaseRewards(const QuestRewards& rewards) {
    return std::min<size_t>(std::max(rewards.BaseRewardsCount, 0), rewards.ItemLooted.size());
}

int CountPins(const TeamInfo& team) {
    int pins = 0;
    for (const auto& player : team.players) pins += player->pinCount;
    return pins;
}

}  // namespace

std::vector<RewardEntry> QuestRewards::GetBaseRewardsOnly() const {
    return {ItemLooted.begin(), ItemLooted.begin() + CountBaseRewards(*this)};
}

std::vector<RewardEntry> QuestRewards::GetLootBoxRewardsOnly() const {
    return {ItemLooted.begin() + CountBaseRewards(*this), ItemLooted.end()};
}

QuestRewards& RewardManager::Current() {
    return WorldService<QuestRewards>();
}

void RewardManager::TutorialPVERewards(std::string_view questId) {
    const Campaign::QuestReward reward = Campaign::GetQuestReward(questId);
    QuestRewards& rewards = Current();
    rewards = {.XP = reward.rankXP};
    if (!reward.itemId.empty()) rewards.GuaranteedRewardEntry = RewardEntry::TryMake(reward.itemId, reward.amount);

    const GRAnalyticsTransaction transaction("rewards", "tutorial");
    if (reward.rankXP > 0) GRPlayerData::Current().AddPlayerRankXP(reward.rankXP, transaction);
    if (rewards.GuaranteedRewardEntry)
        GRResourceData::Current().AddCurrencyToInventoryLocal(reward.itemId, reward.amount, transaction);
}

QuestRewards RewardManager::GetPVPOpponentRankReward(const GRBattleReward& battleReward) {
    return {.ItemLooted = {RewardEntry("PVPRankPoint", std::abs(battleReward.rankpointdeltaopponent))}};
}

int RewardManager::GetStarCount(bool win, std::span<const int> healths) {
    const auto knockedOut = std::ranges::count_if(healths, [](int health) { return health < 1; });
    return win ? std::max(3 - static_cast<int>(knockedOut), 1) : 0;
}

int RewardManager::GetPinCount(const BattleTeams& teams) {
    return CountPins(teams.Get(PlayerType::Opponent));
}

int RewardManager::GetPinnedCount(const BattleTeams& teams) {
    return CountPins(teams.Get(PlayerType::User));
}

int RewardManager::GetDestroyedLootGemCount(const BattleTeams& teams) {
    return teams.Get(PlayerType::User).lootGemCount;
}

std::array<int, 3> RewardManager::GetListOfRequiredGemCount() {
    return {MiscParams::OneLootDropReq(), MiscParams::TwoLootDropReq(), MiscParams::ThreeLootDropReq()};
}

int RewardManager::GetLootCount(const BattleTeams& teams) {
    return LootTiers::GetEarnedLootCountForNumDestroyedLootGems(GetDestroyedLootGemCount(teams));
}
