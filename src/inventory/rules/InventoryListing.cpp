#include "inventory/rules/InventoryListing.h"

#include <algorithm>

#include "core/text/DictionaryOrder.h"
#include "profile/tables/CurrencyData.h"

namespace {

using enum CurrencyCategoryEnum;
using InventoryListing::Player;

/// Some things stand in the bag even while the player has none, because they grow back or are always worth a look.
struct FixedEntry {
    const char* id;
    int leastAmount;
    bool needsFaction = false;
};

constexpr FixedEntry fixedLoot[] = {{CurrencyIds::HealthPack, 0},
                                    {CurrencyIds::FightCardGenericTicket, 1},
                                    {CurrencyIds::SkinShardToken, 0},
                                    {"SkinShardPremium", 0},
                                    {CurrencyIds::FactionToken, 0, true}};

int GetAmount(const Player& player, std::string_view id) {
    const auto held = player.amounts.find(id);
    return held == player.amounts.end() ? 0 : held->second;
}

const CurrencyData* FindShown(std::string_view id) {
    const CurrencyData* currency = CurrencyDataManager::Instance().GetData(id, AllowNull);
    return currency && !currency->isHidden ? currency : nullptr;
}

std::vector<InventoryEntry> ListLoot(const Player& player) {
    std::vector<InventoryEntry> entries;
    for (const FixedEntry& fixed : fixedLoot) {
        const CurrencyData* currency = FindShown(fixed.id);
        const int amount = GetAmount(player, fixed.id);
        if (currency && amount >= fixed.leastAmount && (player.isInFaction || !fixed.needsFaction))
            entries.push_back({currency, amount});
    }
    for (const auto& [id, amount] : player.amounts) {
        const CurrencyData* currency = amount != 0 ? FindShown(id) : nullptr;
        if (!currency) continue;
        const CurrencyCategoryEnum category = currency->CurrencyCategory;
        if (category == BagToken) {
            const auto bags = player.tokenBags.find(id);
            if (bags != player.tokenBags.end() && !bags->second.empty())
                entries.push_back({currency, amount, bags->second.front()});
        } else if (category == NormalCurrency || category == GachaToken || category == CashContractToken) {
            entries.push_back({currency, amount});
        }
    }
    return entries;
}

CurrencyCategoryEnum GetCategory(InventoryType type) {
    switch (type) {
    case InventoryType::Gear: return CurrencyCategoryEnum::Gear;
    case InventoryType::Firmware: return CharacterXPCurrency;
    case InventoryType::ResearchTokens: return AbilityToken;
    case InventoryType::Shards: return CharacterShard;
    default: return Consumable;
    }
}

}  // namespace

std::vector<InventoryEntry> InventoryListing::List(InventoryType type, const Player& player) {
    if (type == InventoryType::Loot) return ListLoot(player);
    std::vector<InventoryEntry> entries;
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) {
        const int amount = GetAmount(player, currency->ID);
        if (currency->CurrencyCategory == GetCategory(type) && !currency->isHidden && amount > 0)
            entries.push_back({currency, amount});
    }
    return entries;
}

std::span<const InventorySort> InventoryListing::GetSorts(InventoryType type) {
    static constexpr InventorySort sorts[] = {InventorySort::Amount, InventorySort::Alphabetical};
    const bool isByNameOnly = IsUsuallyAscending(type);
    return std::span(sorts).subspan(isByNameOnly ? 1 : 0);
}

bool InventoryListing::IsUsuallyAscending(InventoryType type) {
    return type == InventoryType::Firmware || type == InventoryType::ResearchTokens;
}

void InventoryListing::Sort(std::vector<InventoryEntry>& entries, InventorySort sort, bool isAscending) {
    const auto sortBy = [&entries](auto getKey, bool startsLow) {
        startsLow ? std::ranges::stable_sort(entries, std::less(), getKey)
                  : std::ranges::stable_sort(entries, std::greater(), getKey);
    };
    const auto getName = [](const InventoryEntry& entry) { return GetDictionaryKey(entry.currency->CurrencyName()); };
    sortBy(getName, isAscending && sort == InventorySort::Alphabetical);
    if (sort == InventorySort::Amount) sortBy(&InventoryEntry::amount, isAscending);
}
