#pragma once

#include <array>

#include "battle/fight/rules/buffs/BuffTypes.h"
#include "battle/rules/tables/TriggerValue.h"
#include "battle/rules/tables/Variants.h"
#include "core/params/MinMaxVal.h"

struct AbilityTriggerScript;

/// A script's damage (index 0) and its six values.
inline constexpr int VALUE_COUNT = 7;

/// A pair of columns of a trigger script. Numbers grow with the move's level; anything else is read as it stands.
struct TriggerRange : MinMaxVal {
    TriggerValue MinVal;
    TriggerValue MaxVal;
    /// In a battle the value passes through the buffs on damage.
    bool isDamage = false;
};

/// One set of values for a script. Only the passives of weapons have several.
struct TriggerScriptDataVariant {
    TriggerRange Damage;
    std::array<TriggerRange, 6> TriggerVals;

    explicit TriggerScriptDataVariant(const JsonObject& row);
    /// 0 is the damage, 1 to 6 are the values.
    const TriggerRange& GetRange(int index) const { return index == 0 ? Damage : TriggerVals.at(index - 1); }
};

/// Says for one script name which kind of buff acts on each of its values, so that descriptions can show them boosted.
class TriggerScriptBuffTableData : public LoadableData {
public:
    /// The keys, "min1" to "max6", of the values that hold the colour and the gem modifier which the script acts on.
    std::string gem;
    std::string mod_gem;
    std::array<BuffEffectType, VALUE_COUNT> type{};

    void Populate(const JsonObject& row) override;
};

class TriggerScriptBuffTableDataManager
    : public DataManager<TriggerScriptBuffTableDataManager, TriggerScriptBuffTableData> {
public:
    TriggerScriptBuffTableDataManager() : DataManager("db_AbilityTriggerBuffTable.json") {}
};

/// What a move, a passive or a consumable does: the name of an operation, and the values that it is given.
class TriggerScriptData : public LoadableData {
public:
    struct BoostTypes {
        std::array<BuffEffectType, VALUE_COUNT> effects{};
        GemType gem = GemType::None;
        GemModifier modifier = GemModifier::None;
    };

    std::string TriggerScript;
    /// The operation of that name. It is null for a row that only deals damage, and for a booster of the level game.
    const AbilityTriggerScript* script = nullptr;
    /// Text keys. The instructions are shown while the player picks targets.
    std::string Description;
    std::string Instructions;
    bool SecondlyEffect = false;

    /// Both throw when the row names no operation, or holds a value that its operation cannot read.
    void Populate(const JsonObject& row) override;
    /// Stores the row's values under its variant number.
    void AddVariant(const JsonObject& row);

    /// A number that the row does not have gives its first variant.
    const TriggerScriptDataVariant& GetVariant(int variantNo) const { return param.Get(variantNo); }
    /// Value 1 to 6 of the first variant.
    const TriggerRange& TriggerVal(int number) const { return GetVariant(0).GetRange(number); }
    /// The raw value that "min1" to "max6" names; null for any other key.
    const TriggerValue* GetTargetObject(std::string_view key, int variantNo) const;
    /// The id of the consumable that a row of the consumable table belongs to.
    std::string ConsumableID() const;

    /// The row for this script's name, else the row "default", else null.
    const TriggerScriptBuffTableData* GetBuffTable() const;
    GemModifier GetGemModifierUsedInScript() const;
    BoostTypes GetBoostTypeArray() const;

private:
    Variants<TriggerScriptDataVariant> param;
};

class TriggerScriptDataManager : public DataManager<TriggerScriptDataManager, TriggerScriptData> {
public:
    TriggerScriptDataManager();
};

class ConsumableTriggerScriptDataManager : public DataManager<ConsumableTriggerScriptDataManager, TriggerScriptData> {
public:
    ConsumableTriggerScriptDataManager();
};

class PassiveTriggerScriptDataManager : public VariantDataManager<PassiveTriggerScriptDataManager, TriggerScriptData> {
public:
    PassiveTriggerScriptDataManager();
};

namespace TriggerScriptLookup {
/// Looks in the one table that the flags name; `isPassive` wins. Null without such a row.
const TriggerScriptData* GetTriggerScript(std::string_view id, bool isPassive, bool isConsumable);
}  // namespace TriggerScriptLookup
