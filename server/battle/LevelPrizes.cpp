/*
 * Pays out prizes and lists each of them in `granted`. The public methods work out what was
 * earned, and all of them end in Grant, which either hands the reward to the player or opens the
 * bags that a token stands for. The list and the count of opened bags grow with each call, so one
 * object serves one attempt.
 */
#include "server/battle/LevelPrizes.h"

#include <set>

#include "battle/board/tables/LevelData.h"
#include "core/params/MiscParams.h"
#include "loot/rules/LevelChest.h"
#include "loot/rules/LootRolls.h"
#include "loot/rules/RewardRecords.h"
#include "loot/tables/GrabBagData.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "server/loot/Bags.h"
#include "server/profile/StoredPlayer.h"

namespace {

const GrabBagData* FindBagOfToken(const RewardEntry& reward) {
    if (!reward.IsCurrencyType(CurrencyCategoryEnum::BagToken)) return nullptr;
    return GrabBagDataManager::Instance().GetGrabBagDataByCurrency(reward.GetItemID());
}

}  // namespace

void LevelPrizes::GrantItem(std::string_view itemId, int amount) {
    if (const auto reward = RewardEntry::TryMake(itemId, amount)) Grant(*reward, ObtainMethodType::LevelReward);
}

void LevelPrizes::GrantAwards(const LevelData& level) {
    for (const LevelData::Award& award : level.Awards) {
        for (const RewardEntry& reward : LootRolls::RollTable(*award.table, award.amount))
            Grant(reward, ObtainMethodType::LevelReward);
    }
}

void LevelPrizes::GrantDrops(const LevelData& level, std::span<const int> spawnItemIndices, bool onlyShards) {
    std::set<int> seen;
    for (const int index : spawnItemIndices) {
        const SpawnItemsData::SpawnItem* item = SpawnItemsData::GetSpawnItemAtIndex(level.LevelSpawnItems, index);
        // The insertion fails for an index already seen, so {4, 4, 7} pays 4 and 7 once each.
        if (!item || !seen.insert(index).second) continue;
        if (!onlyShards || item->reward.IsCharacterShard()) Grant(item->reward, ObtainMethodType::SpawnedItem);
    }
}

void LevelPrizes::GrantRank(int rank) {
    if (const PlayerRankRewardsData* row = PlayerRankRewardsDataManager::Instance().GetRewardData(rank)) {
        for (const RewardEntry& reward : row->Rewards) Grant(reward, ObtainMethodType::LevelReward);
    }
    // With 10 levels per key, ranks 10 and 20 bring a key and rank 11 does not.
    if (rank % LevelChest::GetLevelsPerKey() == 0) GrantItem(MiscParams::LevelChestReward(), 1);
}

void LevelPrizes::GrantTournamentStars(int stars) {
    const auto countKeys = [this] {
        return player.GetCurrencyAmount(LevelChest::tournamentStar) / LevelChest::GetStarsPerKey();
    };
    // Keys follow from the player's whole balance, so it is read before and after the stars are
    // granted. With 50 stars per key, going from 45 to 55 crosses one step and brings one key.
    const int keysBefore = countKeys();
    GrantItem(LevelChest::tournamentStar, stars);
    GrantItem(MiscParams::LevelChestReward(), countKeys() - keysBefore);
}

void LevelPrizes::Grant(const RewardEntry& reward, ObtainMethodType method) {
    // An amount of 0 is normal here, as when new stars complete no key.
    if (!reward.HasItem() || reward.Amount < 1) return;
    if (const GrabBagData* bag = FindBagOfToken(reward)) {
        for (int i = 0; i < reward.Amount; ++i) OpenBag(*bag, method);
        return;
    }
    granted.push_back(WriteJson(RewardRecords::Write(player.Grant(reward), method)));
}

void LevelPrizes::OpenBag(const GrabBagData& bag, ObtainMethodType method) {
    // The count is passed before it is raised, so the bags of one attempt are numbered 0, 1, 2 and
    // so on.
    for (const GrabBagOpenData& content : Bags::Open(player, bag, openedBags, method))
        granted.push_back(WriteJson(content.ToJson()));
    ++openedBags;
}
