#include "battle/rules/tables/AbilityData.h"

#include "battle/rules/tables/TriggerScriptData.h"
#include "core/json/EnumReaders.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/Cells.h"
#include "superstars/tables/TextColumns.h"

TABLE(AbilityDataManager);
TABLE(ConsumableAbilityDataManager);
TABLE(PassiveAbilityDataManager);

namespace {

GemType LoadCostType(const JsonObject& row) {
    const std::string text = Cells::LoadText(row, "b1");
    if (text.empty()) return GemType::Red;
    const std::optional<GemType> color = ParseEnum<GemType>(LowerAfterFirstLetter(text));
    if (!color) throw FieldError(FieldError::Kind::BadText, "b1", text);
    return *color;
}

}  // namespace

void AbilityData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return Cells::LoadText(row, key); };
    const auto flag = [&](std::string_view key) { return QZUtils::GetBoolValue(text(key), false); };
    const auto number = [&](std::string_view key, int fallback) { return QZUtils::LoadInt(row, key, fallback); };

    ID = text("ID");
    Name = QelLocalization::Get(text("a0"));
    AnimTrigger = text("a1");
    MoveCardIconTexture = PictureIn("UI/Gems/", text("a2"));
    Pattern = text("a3");
    Description = text("a4");

    MaxLevel = number("b0", 2);
    CostType = LoadCostType(row);
    Cost1 = {number("b2", 0), number("b3", 0)};
    Cooldown = {number("b5", 0), number("b6", 0)};
    MinTalentScoreAbility = number("c4", 1);
    MaxTalentScoreAbility = number("c5", 1);

    Defensive = flag("b7");
    EndTurn = flag("b8");
    ExtraTurn = flag("b9");
    FreezePinMeter = flag("ba");
    AutomaticPin = flag("c0");

    TriggerScriptID = text("b4");
    triggerScriptData = GetTriggerScriptData(TriggerScriptID);
}

std::string_view AbilityData::TriggerScript() const {
    return triggerScriptData ? std::string_view(triggerScriptData->TriggerScript) : std::string_view();
}

std::string AbilityData::GetColorName() const {
    if (!IsOneOf(CostType, GemType::Black, GemType::Purple)) return {};
    return QelLocalization::Get("!!GEM_" + ToUpper(GetEnumName(CostType)));
}

std::string AbilityData::GetMoveType() const {
    return MoveCardIconTexture.find("Gem_Frame_Finisher") != std::string::npos ? "FINISHER" : "";
}

const TriggerScriptData* AbilityData::GetTriggerScriptData(std::string_view id) const {
    return TriggerScriptDataManager::Instance().GetData(id, AllowNull);
}

const TriggerScriptData* ConsumableAbilityData::GetTriggerScriptData(std::string_view id) const {
    return ConsumableTriggerScriptDataManager::Instance().GetData(id, AllowNull);
}

const TriggerScriptData* PassiveAbilityData::GetTriggerScriptData(std::string_view id) const {
    return PassiveTriggerScriptDataManager::Instance().GetData(id, AllowNull);
}

void PassiveAbilityData::Populate(const JsonObject& row) {
    BattlePhase = QZUtils::LoadEnum(row, "bp", AbilityBattlePhase::None);
    AbilityData::Populate(row);
    AutomaticPin = false;
    Defensive = false;
    FreezePinMeter = false;
    if (BattlePhase != AbilityBattlePhase::TurnStart) ExtraTurn = false;
}

AbilityDataManager::AbilityDataManager() : DataManager("db_Ability.json") {
    AddDependency(TriggerScriptDataManager::Instance());
    // Descriptions name colours and gem modifiers.
    AddDependency(GemModifierDataManager::Instance());
}

ConsumableAbilityDataManager::ConsumableAbilityDataManager() : DataManager("db_ConsumableAbility.json") {
    AddDependency(ConsumableTriggerScriptDataManager::Instance());
}

PassiveAbilityDataManager::PassiveAbilityDataManager() : DataManager("db_PassiveAbility.json") {
    AddDependency(PassiveTriggerScriptDataManager::Instance());
}
