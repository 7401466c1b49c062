#pragma once

#include "core/tables/DataManager.h"
#include "profile/rules/ItemDataStrings.h"
#include "roster/rules/UnlockCondition.h"

class WrestlerItem;

/// What it takes to raise the moves of one cost pattern to one level. The id is that level, "_" and the pattern.
class AbilityUpgradeCostData : public LoadableData {
public:
    std::string Pattern;
    int Level = 0;
    ItemDataStrings UpgradeCost;
    std::vector<ItemDataStrings> RequireTokens;
    UnlockCondition Unlocks;
    /// The grab bag that is offered to a player who lacks the tokens.
    std::string ContextualUpsellBag;
    /// No rule reads them.
    std::vector<std::string> BonusBoosts;

    void Populate(const JsonObject& row) override;

    /// The cost and the tokens together.
    std::vector<ItemDataStrings> GetPrice() const;
    /// Whether the wrestler meets the condition and the owner can pay the price.
    bool hasEnoughCurrencyForUpgrade(const WrestlerItem& wrestler) const;
};

class AbilityUpgradeCostDataManager : public DataManager<AbilityUpgradeCostDataManager, AbilityUpgradeCostData> {
public:
    AbilityUpgradeCostDataManager();

    /// The cost of going from `moveLevel` to the next level; null at the top. Of two rows with one id the later holds.
    const AbilityUpgradeCostData* GetEntry(std::string_view patternID, int moveLevel) const;

private:
    void PostLoad() override;
    void OnUnload() override { lastRowsByID.clear(); }

    StringMap<const AbilityUpgradeCostData*> lastRowsByID;
};
