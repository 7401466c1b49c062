/*
 * Loads the rows for consumables and ties each one to its currency and its ability. Populate
 * resolves both ids through two other tables, which the manager's constructor therefore names as
 * dependencies. Battle code can then go from a currency id back to the row with GetFromCurrencyId.
 */
#include "inventory/tables/ConsumableData.h"

#include "battle/level/rules/Booster.h"
#include "battle/level/rules/powers/DWPowerupScripts.h"
#include "battle/rules/tables/AbilityData.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/tables/RowReferences.h"
#include "core/text/FillText.h"
#include "engine/base/Log.h"
#include "profile/tables/CurrencyData.h"

TABLE(ConsumableDataManager);

void ConsumableData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    CurrencyID = QZUtils::LoadString(row, "CurrencyID", "");
    AbilityID = QZUtils::LoadString(row, "AbilityID", "");
    ConsumableCurrency = CurrencyDataManager::Instance().GetData(CurrencyID);
    ConsumableAbility = ConsumableAbilityDataManager::Instance().GetData(AbilityID);
    // Both ids must be resolved before this call, because GetTriggerScript reads through
    // ConsumableAbility.
    const TriggerScriptData* script = GetTriggerScript();
    if (IsLevelBooster() && script) DWPowerupScripts::Check(Booster::From(*script));
    // It is paid for when the level starts, so it must be able to act then.
    const bool isPreMatch = CurrencyID.find("_PreMatch_") != std::string::npos;
    // The null test must stay first, since Find needs the script's name. A "_PreMatch_" currency
    // also makes the row a level booster, so its script has already gone through Check above.
    if (isPreMatch && (!script || DWPowerupScripts::Find(script->TriggerScript)->getReach))
        Throw("A booster that is chosen before the level needs an operation without a target");
}

bool ConsumableData::IsLevelBooster() const {
    return CurrencyID.find("_PreMatch_") != std::string::npos || CurrencyID.find("_InMatch_") != std::string::npos;
}

const TriggerScriptData* ConsumableData::GetTriggerScript() const {
    return ConsumableAbility->triggerScriptData;
}

std::string ConsumableData::GetUselessTitleLocStr() const {
    return FillText("!!BATTLEWARNING_USELESS_CONSUMABLE_TITLE", {ConsumableCurrency->CurrencyName()});
}

ConsumableDataManager::ConsumableDataManager() : DataManager("db_Consumables.json") {
    AddDependency(ConsumableAbilityDataManager::Instance());
    AddDependency(CurrencyDataManager::Instance());
}

// Compares whole ids, unlike the substring tests in IsLevelBooster.
const ConsumableData* ConsumableDataManager::GetFromCurrencyId(std::string_view currencyId) const {
    return Find([&](const ConsumableData& row) { return row.CurrencyID == currencyId; });
}
