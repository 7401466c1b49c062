#pragma once

#include "core/tables/DataManager.h"

class ConsumableAbilityData;
class CurrencyData;
class TriggerScriptData;

/// An item that is used up in a battle. It ties the currency that counts it to the ability that is its effect.
class ConsumableData : public LoadableData {
public:
    std::string CurrencyID;
    std::string AbilityID;
    // Never null: a row that lacks one of them is left out of the table.
    const CurrencyData* ConsumableCurrency = nullptr;
    const ConsumableAbilityData* ConsumableAbility = nullptr;

    void Populate(const JsonObject& row) override;

    /// Whether it belongs to the level game, before or during a level, and not to fights.
    bool IsLevelBooster() const;
    /// Null without a script.
    const TriggerScriptData* GetTriggerScript() const;
    /// The title of the warning that it would have no effect.
    std::string GetUselessTitleLocStr() const;
};

class ConsumableDataManager : public DataManager<ConsumableDataManager, ConsumableData> {
public:
    ConsumableDataManager();

    /// The first row that this currency counts; null when there is none.
    const ConsumableData* GetFromCurrencyId(std::string_view currencyId) const;
};
