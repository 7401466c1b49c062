#pragma once

#include <string>
#include <string_view>
#include <vector>

class ConsumableData;

// Which battle consumables the player can use, and how many of each. A consumable is locked until the player has
// reached the level that unlocks it, or has bought it.
namespace ConsumableAmounts {

inline constexpr int locked = -1;

struct Entry {
    std::string consumableId;
    /// It may be `locked`.
    int amount = 0;

    bool operator==(const Entry&) const = default;
};

/// The ids, in table order, of those whose currency id contains `namePart`.
std::vector<std::string> GetAvailableBoostConsumableIDs(std::string_view namePart, bool checkUnlock, bool includeEmpty);
std::vector<std::string> GetAvailablePreMatchConsumableIDs(bool checkUnlock, bool includeEmpty);
std::vector<std::string> GetAvailableInMatchConsumableIDs(bool checkUnlock, bool includeEmpty);

/// Those whose currency id contains one of the parts, by unlock level. A locked one that no level unlocks is left out.
std::vector<Entry> GetBoostAmounts(const std::vector<std::string_view>& nameParts);
std::vector<Entry> GetConsumablePreMatchBoostAmounts();
std::vector<Entry> GetConsumableInMatchBoostAmounts();
std::vector<Entry> GetConsumableAllBoostAmounts();

/// Both give `locked` for an unknown consumable too.
int GetConsumableBoostAmount(std::string_view consumableId);
int GetConsumableBoostCurrencyAmount(std::string_view currencyId, const ConsumableData* consumable = nullptr);
/// Empty for an unknown consumable.
std::string GetConsumableBoostCurrencyID(std::string_view consumableId);

}  // namespace ConsumableAmounts
