#pragma once

#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/fight/rules/buffs/CombatantBuffs.h"
#include "battle/rules/tables/TriggerValue.h"

class AbilityState;
class PlayerState;
class TriggerScriptData;
struct DamageOptions;
struct Fight;

/// Why a script runs. Buffs raise its values only for an `Ability`, which is a move that a wrestler has used.
enum class ScriptTriggerType { Ability, PassiveAbility, Countdown, Trap, Consumable };

/// All that a script, its usability test and its scorer are given: the fight, whose move it is, and the values of the
/// script's row at the move's level. The values are numbered from 1 to 6, and each has a first and a second column.
class ScriptCall {
public:
    /// One of the buffs on how many gems or lines a move acts on.
    using CountBuff = int (CombatantBuffs::*)(int, bool, GemType, GemModifier) const;

    Fight& fight;
    PlayerState& owner;
    const AbilityItem& move;
    /// For a countdown or a trap this is not the move's own row.
    const TriggerScriptData& row;
    ScriptTriggerType type;
    /// It is null for a countdown and a trap, which may outlast the wrestler who placed them.
    const AbilityState* ability = nullptr;

    /// The move must have a script row.
    static ScriptCall Of(Fight& fight, PlayerState& owner, const AbilityState& ability);

    int Val(int number) const;
    /// `fallback` unless both columns hold numbers.
    int ValOr(int number, int fallback) const;
    const TriggerValue& Min(int number) const;
    const TriggerValue& Max(int number) const;
    GemType MinColor(int number) const { return GetOr(Min(number), GemType::None); }
    GemType MaxColor(int number) const { return GetOr(Max(number), GemType::None); }
    GemModifier MinModifier(int number) const { return GetOr(Min(number), GemModifier::None); }
    GemModifier MaxModifier(int number) const { return GetOr(Max(number), GemModifier::None); }
    /// A pair of numbers is the mark's strength at the move's level. Anything else is taken as it stands.
    std::array<TriggerValue, 2> GetMarkParameters(int number) const;
    /// The owner's mark with this value as its parameters.
    GemMark GetMark(GemModifier modifier, int number) const;

    GemType GetMoveColor() const;
    bool IsSecondly() const;
    /// The owner's, and none unless he has used the move himself.
    CombatantBuffs GetBuffs() const;
    int Boost(CountBuff buff, int count, GemType color, GemModifier modifier = GemModifier::None) const {
        return (GetBuffs().*buff)(count, IsSecondly(), color, modifier);
    }

    PlayerState& GetTarget() const;
    /// The owner's side, as the board numbers it.
    int GetOwnerIndex() const;
    PZGameBoard& GetBoard() const;

    DamageOptions GetDamageOptions() const;
    /// A negative damage heals. Gives the health that he has lost.
    int ApplyDamage(PlayerState& player, int damage) const;
};
