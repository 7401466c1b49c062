/*
 * Holds the price and the unlock condition for raising a move by one level, and finds them by cost
 * pattern and current level. After loading, the rows are indexed by id; the index points at rows
 * that the table owns, so it is emptied when the table is unloaded.
 */
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"

#include <fmt/core.h>

#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"

TABLE(AbilityUpgradeCostDataManager);

void AbilityUpgradeCostData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    Pattern = QZUtils::LoadString(row, "p", "Pattern_1");
    Level = QZUtils::LoadInt(row, "l", 99);
    UpgradeCost = ItemDataStrings(*this, QZUtils::LoadString(row, "c", ""));
    RequireTokens = ItemDataStrings::Parse(*this, QZUtils::LoadString(row, "a0", ""));
    Unlocks = UnlockCondition(QZUtils::LoadString(row, "u", ""));
    ContextualUpsellBag = QZUtils::LoadString(row, "bag", "");
    BonusBoosts = SplitTrimmed(QZUtils::LoadString(row, "b0", ""), ',');
}

std::vector<ItemDataStrings> AbilityUpgradeCostData::GetPrice() const {
    std::vector<ItemDataStrings> price = RequireTokens;
    // The currency cost goes ahead of the tokens in a copy, which leaves the row unchanged. A cost
    // of 0 is left out.
    if (UpgradeCost.CurrencyAmount > 0) price.insert(price.begin(), UpgradeCost);
    return price;
}

bool AbilityUpgradeCostData::hasEnoughCurrencyForUpgrade(const WrestlerItem& wrestler) const {
    return Unlocks.IsUnlocked(wrestler.GetUnlockSubject()) && wrestler.Owner().CanPay(GetPrice());
}

AbilityUpgradeCostDataManager::AbilityUpgradeCostDataManager() : DataManager("db_AbilityUpgradeCost.json") {
    AddDependency(CurrencyDataManager::Instance());
}

void AbilityUpgradeCostDataManager::PostLoad() {
    // Assigning through the key lets a later row replace an earlier one with the same id.
    for (const AbilityUpgradeCostData* row : GetDatabase()) lastRowsByID[row->ID] = row;
}

const AbilityUpgradeCostData* AbilityUpgradeCostDataManager::GetEntry(std::string_view patternID, int moveLevel) const {
    // Rows are keyed by the level they lead to: a move at level 3 with "Pattern_1" looks up
    // "4_Pattern_1".
    const auto found = lastRowsByID.find(fmt::format("{}_{}", moveLevel + 1, patternID));
    return found == lastRowsByID.end() ? nullptr : found->second;
}
