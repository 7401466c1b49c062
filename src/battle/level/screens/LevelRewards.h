#pragma once

#include <vector>

#include "loot/rules/GrabBag.h"
#include "loot/rules/RewardEntry.h"

/// What the server has granted for a won level, sorted as the victory screen shows it.
struct LevelRewards {
    /// All that is no shard.
    std::vector<RewardEntry> coins;
    std::vector<RewardEntry> shards;
    std::vector<GrabBagReassembled> chests;

    /// Adds the reward to the entry of its item, or else to the end of the list.
    static void AddUp(std::vector<RewardEntry>& rewards, const RewardEntry& reward);

    int SumOf(std::string_view currencyId) const;
    /// The gacha event whose box stands for these chests.
    std::string_view GetChestKind() const;
    /// What all chests hold, with one entry for each item.
    std::vector<RewardEntry> MergeChestRewards() const;
};
