#include "battle/level/screens/LevelRewards.h"

#include <algorithm>

void LevelRewards::AddUp(std::vector<RewardEntry>& rewards, const RewardEntry& reward) {
    const auto same = std::ranges::find(rewards, reward.GetItemID(), &RewardEntry::GetItemID);
    if (same == rewards.end()) return rewards.push_back(reward);
    same->Amount += reward.Amount;
    same->ItemRewarded = reward.ItemRewarded;  // The later one knows the final balance.
}

std::vector<RewardEntry> LevelRewards::MergeChestRewards() const {
    std::vector<RewardEntry> merged;
    for (const GrabBagReassembled& chest : chests) {
        for (const RewardEntry& reward : chest.GetRewardList()) AddUp(merged, reward);
    }
    return merged;
}

std::string_view LevelRewards::GetChestKind() const {
    const auto anyBagIs = [this](std::string_view word) {
        return std::ranges::any_of(chests,
                                   [&](const auto& chest) { return chest.bagID.find(word) != std::string::npos; });
    };
    if (anyBagIs("Holiday")) return "GACHAEVENT_HOLIDAYCHEST";
    return anyBagIs("Valentine") ? "GACHAEVENT_VALENTINECHEST" : "GACHAEVENT_DROPCHEST";
}

int LevelRewards::SumOf(std::string_view currencyId) const {
    int sum = 0;
    for (const RewardEntry& reward : coins) {
        if (reward.GetItemID() == currencyId) sum += reward.Amount;
    }
    return sum;
}
