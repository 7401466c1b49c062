/*
 * Builds reward entries from ids and texts, and decides what happens to an unknown id. The
 * constructors that take an id throw, TryMake checks first and gives none, and CreateRewardEntry
 * also reports the id against its table row. An id is known if it names an item or a gacha pool,
 * so an entry can exist without an item.
 */
#include "loot/rules/RewardEntry.h"

#include <fmt/core.h>

#include "core/tables/RowReferences.h"
#include "loot/tables/GachaWeightTable.h"
#include "profile/rules/ItemText.h"
#include "profile/tables/CurrencyData.h"

namespace {

bool IsPool(std::string_view id) {
    return GachaPoolDataManager::Instance().ContainsKey(id);
}

// Must accept the same ids as the constructor's own check, or TryMake would throw or refuse a
// usable one.
bool IsRewardId(std::string_view id) {
    return !InventoryItem::FromRewardId(id).IsEmpty() || IsPool(id);
}

}  // namespace

RewardEntry::RewardEntry(std::string_view itemId, int amount, RewardOrigin origin)
    : ItemRewarded(InventoryItem::FromRewardId(itemId)), Amount(amount), ObtainMethod(origin.obtainMethod) {
    // A pool's id passes, and HasItem is then false for the entry.
    if (!HasItem() && !IsPool(itemId)) throw std::invalid_argument(fmt::format("Invalid ItemId [{}]", itemId));
    // Set after the lookup, which is given the id alone.
    ItemRewarded.PosterUsage = origin.posterUsage;
    ItemRewarded.Balance = origin.balance;
}

RewardEntry::RewardEntry(std::string_view reward, RewardOverrides overrides)
    : RewardEntry(ItemText::GetId(reward), ItemText::GetAmount(reward)) {
    rewardAsString = reward;
    nameOverride = std::move(overrides.name);
    iconOverride = std::move(overrides.icon);
    countOverride = overrides.count;
}

RewardEntry::RewardEntry(InventoryItem item, int amount) : ItemRewarded(item), Amount(amount) {}

std::optional<RewardEntry> RewardEntry::TryMake(std::string_view itemId, int amount, RewardOrigin origin) {
    if (!IsRewardId(itemId)) return std::nullopt;
    return RewardEntry(itemId, amount, origin);
}

std::optional<RewardEntry> RewardEntry::TryMake(std::string_view reward, RewardOverrides overrides) {
    // The id is cut out of the text first, so "HardCurrency:5" is looked up as HardCurrency.
    if (!IsRewardId(ItemText::GetId(reward))) return std::nullopt;
    return RewardEntry(reward, std::move(overrides));
}

bool RewardEntry::IsCharacterShard() const {
    return IsCurrencyType(CurrencyCategoryEnum::CharacterShard);
}

float RewardEntry::GetHCValue() const {
    return ItemRewarded.Currency ? ItemRewarded.Currency->HCValue : 0;
}

std::optional<RewardEntry> CreateRewardEntry(const LoadableData& row, std::string_view reward,
                                             RewardOverrides overrides) {
    std::optional<RewardEntry> entry = RewardEntry::TryMake(reward, std::move(overrides));
    if (!entry && !reward.empty()) ReportUnknownId(row, ItemText::GetId(reward));
    return entry;
}

std::optional<RewardEntry> CreateRewardEntry(const LoadableData& row, std::string_view itemId, int amount, int weight) {
    std::optional<RewardEntry> entry = RewardEntry::TryMake(itemId, amount);
    // TryMake leaves the weight at 0, which would keep the entry from ever being drawn.
    if (entry) entry->Weight = weight;
    if (!entry && !itemId.empty()) ReportUnknownId(row, itemId);
    return entry;
}

void AddRewardTables(DataManagerCore& table) {
    AddItemTables(table);
    // Ids are looked up among the pools as well as the items, so a table with rewards depends on
    // both.
    table.AddDependency(GachaPoolDataManager::Instance());
}
