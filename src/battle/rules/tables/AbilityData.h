#pragma once

#include "battle/board/rules/core/GemType.h"
#include "core/params/MinMaxVal.h"
#include "core/tables/DataManager.h"

class TriggerScriptData;

/// One move: its name and picture, its colour, what it costs at its first and last level, and how the turn goes on
/// after it. What it does stands in its trigger script; `AbilityItem` is a move at a level.
class AbilityData : public LoadableData {
public:
    /// Already localised.
    std::string Name;
    /// A text key.
    std::string Description;
    std::string AnimTrigger;
    /// The picture's path; may be empty.
    std::string MoveCardIconTexture;
    /// Names the move's rows in the table of upgrade costs.
    std::string Pattern;

    int MaxLevel = 2;
    /// The colour of the gems that charge it.
    GemType CostType = GemType::Red;
    MinMaxVal Cost1;
    /// In turns.
    MinMaxVal Cooldown;
    int MinTalentScoreAbility = 1;
    int MaxTalentScoreAbility = 1;

    bool Defensive = false;
    bool EndTurn = false;
    bool ExtraTurn = false;
    bool FreezePinMeter = false;
    /// The move is a finisher: it pins its target.
    bool AutomaticPin = false;

    std::string TriggerScriptID;
    /// Null for a move without an effect.
    const TriggerScriptData* triggerScriptData = nullptr;

    void Populate(const JsonObject& row) override;

    /// The name of its operation; empty without a trigger script.
    std::string_view TriggerScript() const;
    /// Localised; empty for a colour that no class has.
    std::string GetColorName() const;
    /// "FINISHER" for a move with a finisher's picture, else empty.
    std::string GetMoveType() const;

private:
    virtual const TriggerScriptData* GetTriggerScriptData(std::string_view id) const;
};

class AbilityDataManager : public DataManager<AbilityDataManager, AbilityData> {
public:
    AbilityDataManager();
};

/// The effect of a consumable: a move that belongs to no wrestler and needs no charge.
class ConsumableAbilityData : public AbilityData {
    const TriggerScriptData* GetTriggerScriptData(std::string_view id) const override;
};

class ConsumableAbilityDataManager : public DataManager<ConsumableAbilityDataManager, ConsumableAbilityData> {
public:
    ConsumableAbilityDataManager();
};

enum class AbilityBattlePhase { None, BattleStart, TurnStart, TurnEnd };
ENUM_NAMES(AbilityBattlePhase, None, BattleStart, TurnStart, TurnEnd);

/// A move of a wrestler or a weapon that runs by itself at one point of the battle.
class PassiveAbilityData : public AbilityData {
public:
    AbilityBattlePhase BattlePhase = AbilityBattlePhase::None;

    void Populate(const JsonObject& row) override;

private:
    const TriggerScriptData* GetTriggerScriptData(std::string_view id) const override;
};

class PassiveAbilityDataManager : public DataManager<PassiveAbilityDataManager, PassiveAbilityData> {
public:
    PassiveAbilityDataManager();
};
