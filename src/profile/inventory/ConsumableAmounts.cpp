#include "profile/inventory/ConsumableAmounts.h"

#include "battle/board/tables/LevelData.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"

namespace ConsumableAmounts {
namespace {

constexpr std::string_view preMatch = "_PreMatch_";
constexpr std::string_view inMatch = "_InMatch_";
constexpr int noUnlockLevel = std::numeric_limits<int>::max();

int GetUnlockLevel(std::string_view consumableId) {
    return LevelDataManager::Instance().GetLevelToUnlock(consumableId);
}

bool IsUnlocked(const ConsumableData& consumable) {
    const GRPlayerData& account = GRPlayerData::Current();
    return account.currentLevel >= GetUnlockLevel(consumable.ID) || account.HasPurchasedBoost(consumable.ID);
}

bool IsOfKind(const ConsumableData& consumable, std::string_view namePart) {
    return consumable.CurrencyID.find(namePart) != std::string::npos;
}

}  // namespace

std::vector<std::string> GetAvailableBoostConsumableIDs(std::string_view namePart, bool checkUnlock,
                                                        bool includeEmpty) {
    std::vector<std::string> ids;
    for (const ConsumableData* consumable : ConsumableDataManager::Instance().GetDatabase()) {
        if (!IsOfKind(*consumable, namePart) || (checkUnlock && !IsUnlocked(*consumable))) continue;
        if (includeEmpty || GRResourceData::Current().GetCurrencyAmount(consumable->CurrencyID) > 0) {
            ids.push_back(consumable->ID);
        }
    }
    return ids;
}

std::vector<std::string> GetAvailablePreMatchConsumableIDs(bool checkUnlock, bool includeEmpty) {
    return GetAvailableBoostConsumableIDs(preMatch, checkUnlock, includeEmpty);
}

std::vector<std::string> GetAvailableInMatchConsumableIDs(bool checkUnlock, bool includeEmpty) {
    return GetAvailableBoostConsumableIDs(inMatch, checkUnlock, includeEmpty);
}

std::vector<Entry> GetBoostAmounts(const std::vector<std::string_view>& nameParts) {
    std::vector<Entry> entries;
    for (const ConsumableData* consumable : ConsumableDataManager::Instance().GetDatabase()) {
        if (std::ranges::none_of(nameParts, [&](auto part) { return IsOfKind(*consumable, part); })) continue;
        const int amount = GetConsumableBoostCurrencyAmount(consumable->CurrencyID, consumable);
        if (amount != locked || GetUnlockLevel(consumable->ID) != noUnlockLevel)
            entries.push_back({consumable->ID, amount});
    }
    std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return GetUnlockLevel(entry.consumableId); });
    return entries;
}

std::vector<Entry> GetConsumablePreMatchBoostAmounts() {
    return GetBoostAmounts({preMatch});
}

std::vector<Entry> GetConsumableInMatchBoostAmounts() {
    return GetBoostAmounts({inMatch});
}

std::vector<Entry> GetConsumableAllBoostAmounts() {
    return GetBoostAmounts({preMatch, inMatch});
}

int GetConsumableBoostAmount(std::string_view consumableId) {
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetData(consumableId, AllowNull);
    return consumable ? GetConsumableBoostCurrencyAmount(consumable->CurrencyID, consumable) : locked;
}

int GetConsumableBoostCurrencyAmount(std::string_view currencyId, const ConsumableData* consumable) {
    if (!consumable) consumable = ConsumableDataManager::Instance().GetFromCurrencyId(currencyId);
    return consumable && IsUnlocked(*consumable) ? GRResourceData::Current().GetCurrencyAmount(currencyId) : locked;
}

std::string GetConsumableBoostCurrencyID(std::string_view consumableId) {
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetData(consumableId, AllowNull);
    return consumable ? consumable->CurrencyID : "";
}

}  // namespace ConsumableAmounts
