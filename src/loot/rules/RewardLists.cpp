/*
 * Gathers rewards into one line per item: RewardCombine adds the amounts up, and RewardRangeList
 * keeps the smallest and the largest. Both append new items at the end, so the order of arrival
 * holds until SortRewardList is called. Sums use the count that is shown, including an override,
 * while ranges use the plain amount.
 */
#include "loot/rules/RewardLists.h"

#include <algorithm>
#include <limits>

#include "profile/tables/CurrencyData.h"

std::vector<RewardEntry> RewardCombine::SumKept(std::span<const RewardEntry> rewards) {
    RewardCombine kept;
    for (const RewardEntry& reward : rewards) kept.AddReward(reward.GetKept());
    return kept.GetList();
}

void RewardCombine::AddItem(std::string_view itemId, int count) {
    const auto total =
        std::ranges::find(totals, itemId, [](const auto& entry) { return std::string_view(entry.first); });
    if (total == totals.end()) {
        totals.emplace_back(itemId, count);
    } else {
        total->second += count;
    }
}

void RewardCombine::AddRewards(std::span<const RewardEntry> rewards) {
    for (const RewardEntry& reward : rewards) AddReward(reward);
}

std::vector<RewardEntry> RewardCombine::GetList() const {
    std::vector<RewardEntry> list;
    for (const auto& [itemId, total] : totals) {
        // The entry is made anew from its id, so overrides and origin are lost. A gacha pool's id
        // passes TryMake without an item, hence the second check.
        const std::optional<RewardEntry> reward = RewardEntry::TryMake(itemId, total);
        if (reward && reward->HasItem()) list.push_back(*reward);
    }
    return list;
}

void RewardRangeEntry::SetAmount(int amount) {
    min = std::min(min, amount);
    max = std::max(max, amount);
}

// Unlisted categories, and items that are neither currency nor skin, get 0 and lead the list.
// SoftCurrency and HardCurrency close it, behind the other normal currencies at 100.
int RewardRangeEntry::GetPriority() const {
    const CurrencyData* currency = Entry.ItemRewarded.Currency;
    if (!currency) return Entry.ItemRewarded.Skin ? 4 : 0;
    const bool isMoney = currency->ID == CurrencyIds::SoftCurrency || currency->ID == CurrencyIds::HardCurrency;
    switch (currency->CurrencyCategory) {
    case CurrencyCategoryEnum::CharacterShard: return 1;
    case CurrencyCategoryEnum::GachaToken: return 2;
    case CurrencyCategoryEnum::BagToken: return 3;
    case CurrencyCategoryEnum::AbilityToken: return 5;
    case CurrencyCategoryEnum::CharacterXPCurrency: return 6;
    case CurrencyCategoryEnum::HealthPack: return 7;
    case CurrencyCategoryEnum::FightCardToken: return 8;
    case CurrencyCategoryEnum::Gear: return 11;
    case CurrencyCategoryEnum::NormalCurrency: return isMoney ? std::numeric_limits<int>::max() : 100;
    default: return 0;
    }
}

void RewardRangeList::AddRewardToList(const RewardEntry& reward) {
    if (!reward.HasItem()) return;
    for (RewardRangeEntry& line : entries) {
        if (line.Entry.GetItemID() == reward.GetItemID()) return line.SetAmount(reward.Amount);
    }
    // Both ends start at the first amount. With the default of 1, a lone drop of 5 would read as 1
    // to 5.
    entries.push_back({reward, reward.Amount, reward.Amount});
}

bool RewardRangeList::IsContainsID(std::string_view itemId) const {
    return std::ranges::any_of(entries, [&](const RewardRangeEntry& line) { return line.Entry.GetItemID() == itemId; });
}

void RewardRangeList::SortRewardList() {
    // Negated values put the higher worth and amount first: of 10 and 50, -50 sorts before -10.
    // Full ties keep their order.
    std::ranges::stable_sort(entries, {}, [](const RewardRangeEntry& line) {
        return std::tuple(line.GetPriority(), -line.Entry.GetHCValue(), -line.max);
    });
}
