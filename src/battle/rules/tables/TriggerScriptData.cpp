#include "battle/rules/tables/TriggerScriptData.h"

#include "battle/fight/rules/abilities/computer/AbilityTriggerScriptPriorities.h"
#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"
#include "battle/level/rules/powers/DWPowerupScripts.h"
#include "core/json/EnumReaders.h"
#include "engine/base/Log.h"
#include "profile/tables/Cells.h"

TABLE(TriggerScriptBuffTableDataManager);
TABLE(TriggerScriptDataManager);
TABLE(ConsumableTriggerScriptDataManager);
TABLE(PassiveTriggerScriptDataManager);

namespace {

std::string GetValueKey(int number) {
    return "b" + std::to_string(number);
}

TriggerRange MakeRange(std::string_view min, std::string_view max) {
    TriggerRange range;
    range.MinVal = ParseValData(min);
    range.MaxVal = ParseValData(max);
    range.min = ToNumber(range.MinVal);
    range.max = ToNumber(range.MaxVal);
    return range;
}

/// Takes "Damage:" off the front of a value, and says whether it was there.
bool TakeDamageMark(std::string& text) {
    const std::vector<std::string> pieces = Split(text, ':');
    if (pieces.size() < 2 || Trim(pieces[0]) != "Damage") return false;
    text = pieces[1];
    return true;
}

}  // namespace

TriggerScriptDataVariant::TriggerScriptDataVariant(const JsonObject& row)
    : Damage(MakeRange(Cells::LoadText(row, "a3"), Cells::LoadText(row, "a4"))) {
    int column = 0;
    for (TriggerRange& range : TriggerVals) {
        std::string min = Cells::LoadText(row, GetValueKey(column++));
        std::string max = Cells::LoadText(row, GetValueKey(column++));
        // Only the mark on the maximum counts.
        TakeDamageMark(min);
        const bool isDamage = TakeDamageMark(max);
        range = MakeRange(min, max);
        range.isDamage = isDamage;
    }
}

void TriggerScriptBuffTableData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "ID");
    gem = Cells::LoadText(row, "a0");
    mod_gem = Cells::LoadText(row, "a1");
    for (int index = 0; index < VALUE_COUNT; ++index) {
        const std::string key = GetValueKey(index);
        const std::string name = Cells::LoadText(row, key);
        if (name.empty()) continue;
        const std::optional<BuffEffectType> effect = QZUtils::TryParseEnum<BuffEffectType>(name);
        if (!effect) throw FieldError(FieldError::Kind::BadText, key, name);
        type[index] = *effect;
    }
}

void TriggerScriptData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "ID");
    TriggerScript = Cells::LoadText(row, "a0");
    Description = Cells::LoadText(row, "a1");
    Instructions = Cells::LoadText(row, "a2");
    SecondlyEffect = QZUtils::GetBoolValue(Cells::LoadText(row, "c0"), false);
    script = AbilityTriggerScript::Find(TriggerScript);
    const bool isBooster = ID.starts_with("ConsumableTrigger_") && DWPowerupScripts::Find(TriggerScript);
    const bool isKnown = script || isBooster || AbilityTriggerScriptPriorities::Find(TriggerScript);
    // The move still deals its damage, and pins or gives its extra turn.
    if (!isKnown && !TriggerScript.empty()) Log::Error("{} names the unknown operation {}", ID, TriggerScript);
    AddVariant(row);
}

void TriggerScriptData::AddVariant(const JsonObject& row) {
    TriggerScriptDataVariant variant(row);
    if (script) script->Check(variant);
    param.Store(QZUtils::ParseInvariantDefault<int>(Cells::LoadText(row, "v0")), std::move(variant));
}

const TriggerValue* TriggerScriptData::GetTargetObject(std::string_view key, int variantNo) const {
    if (key.size() != 4 || key.back() < '1' || key.back() > '6') return nullptr;
    const TriggerRange& range = GetVariant(variantNo).GetRange(key.back() - '0');
    if (key.starts_with("min")) return &range.MinVal;
    return key.starts_with("max") ? &range.MaxVal : nullptr;
}

std::string TriggerScriptData::ConsumableID() const {
    return ReplaceAll(ID, "ConsumableTrigger_", "Consumable_");
}

const TriggerScriptBuffTableData* TriggerScriptData::GetBuffTable() const {
    const auto& table = TriggerScriptBuffTableDataManager::Instance();
    const TriggerScriptBuffTableData* own = table.GetData(TriggerScript, AllowNull);
    return own ? own : table.GetData("default", AllowNull);
}

GemModifier TriggerScriptData::GetGemModifierUsedInScript() const {
    return GetBoostTypeArray().modifier;
}

TriggerScriptData::BoostTypes TriggerScriptData::GetBoostTypeArray() const {
    const TriggerScriptBuffTableData* table = GetBuffTable();
    if (!table) return {};
    BoostTypes types{.effects = table->type};
    if (const TriggerValue* value = GetTargetObject(table->gem, 0)) types.gem = GetOr(*value, GemType::None);
    if (const TriggerValue* value = GetTargetObject(table->mod_gem, 0)) {
        types.modifier = GetOr(*value, GemModifier::None);
    }
    return types;
}

TriggerScriptDataManager::TriggerScriptDataManager() : DataManager("db_AbilityTriggerScript.json") {
    AddDependency(TriggerScriptBuffTableDataManager::Instance());
}

ConsumableTriggerScriptDataManager::ConsumableTriggerScriptDataManager()
    : DataManager("db_ConsumableTriggerScript.json") {
    AddDependency(TriggerScriptBuffTableDataManager::Instance());
}

PassiveTriggerScriptDataManager::PassiveTriggerScriptDataManager()
    : VariantDataManager("db_PassiveTriggerScript.json") {
    AddDependency(TriggerScriptBuffTableDataManager::Instance());
}

const TriggerScriptData* TriggerScriptLookup::GetTriggerScript(std::string_view id, bool isPassive, bool isConsumable) {
    if (isPassive) return PassiveTriggerScriptDataManager::Instance().GetData(id, AllowNull);
    if (isConsumable) return ConsumableTriggerScriptDataManager::Instance().GetData(id, AllowNull);
    return TriggerScriptDataManager::Instance().GetData(id, AllowNull);
}
