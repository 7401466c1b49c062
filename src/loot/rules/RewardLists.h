#pragma once

#include <span>
#include <vector>

#include "loot/rules/RewardEntry.h"

/// Sums rewards by item, in the order in which each item first came.
class RewardCombine {
public:
    /// The sums of what the player has in the end: a duplicate counts as what it was turned into.
    static std::vector<RewardEntry> SumKept(std::span<const RewardEntry> rewards);

    void AddItem(std::string_view itemId, int count);
    void AddReward(const RewardEntry& reward) { AddItem(reward.GetItemID(), reward.GetItemCount()); }
    void AddRewards(std::span<const RewardEntry> rewards);

    /// Returns one plain entry for each item. An id that names no item is left out.
    std::vector<RewardEntry> GetList() const;

private:
    std::vector<std::pair<std::string, int>> totals;
};

/// One line in a list of possible drops: an item with the smallest and the largest amount in which it drops.
struct RewardRangeEntry {
    /// This is the first reward of that item.
    RewardEntry Entry;
    int min = 1;
    int max = 1;

    /// Widens the range so that it includes the amount.
    void SetAmount(int amount);
    /// The lower comes first in the list.
    int GetPriority() const;
};

/// What a quest can drop, one line for each item.
struct RewardRangeList {
    std::vector<RewardRangeEntry> entries;

    /// A reward without an item is ignored.
    void AddRewardToList(const RewardEntry& reward);
    bool IsContainsID(std::string_view itemId) const;
    /// Sorts by kind, then the more precious item first, then the larger amount.
    void SortRewardList();
};
