/*
 * Gives scripts one view of the fight, the owner and the row's values. Numbers go through Val,
 * which resolves them for the move's level, while colours, modifiers and names are read raw
 * through Min and Max. GetMark builds on both to make a mark for the board. Whether an ability is
 * set decides the target and how damage is accounted for.
 */
#include "battle/fight/rules/abilities/ScriptCall.h"

#include "battle/fight/rules/Fight.h"
#include "battle/rules/tables/TriggerScriptData.h"

namespace {

bool IsNumeric(const TriggerValue& min, const TriggerValue& max) {
    return std::holds_alternative<int>(min) && std::holds_alternative<int>(max);
}

}  // namespace

ScriptCall ScriptCall::Of(Fight& fight, PlayerState& owner, const AbilityState& ability) {
    const AbilityItem& move = ability.Item;
    ScriptTriggerType type = ScriptTriggerType::Ability;
    if (move.isConsumable) type = ScriptTriggerType::Consumable;
    // The passive test comes last, so it wins for a move that is marked as both.
    if (move.isPassive) type = ScriptTriggerType::PassiveAbility;
    return {fight, owner, move, *move.Form->triggerScriptData, type, &ability};
}

int ScriptCall::Val(int number) const {
    // Ranges marked as damage also take the level's growth and the owner's buffs. Other values are
    // read without them.
    if (!row.GetVariant(move.VariantNo).GetRange(number).isDamage) return move.GetTriggerVal(number, row);
    const CombatantBuffs buffs = owner.GetBuffs();
    return move.GetTriggerVal(number, row, move.LevelGrowth(), &buffs);
}

int ScriptCall::ValOr(int number, int fallback) const {
    // A number in one column and a colour in the other also gives the fallback, and Val is not
    // called.
    return IsNumeric(Min(number), Max(number)) ? Val(number) : fallback;
}

const TriggerValue& ScriptCall::Min(int number) const {
    return row.GetVariant(move.VariantNo).GetRange(number).MinVal;
}

const TriggerValue& ScriptCall::Max(int number) const {
    return row.GetVariant(move.VariantNo).GetRange(number).MaxVal;
}

std::array<TriggerValue, 2> ScriptCall::GetMarkParameters(int number) const {
    if (IsNumeric(Min(number), Max(number))) return {Val(number), Val(number)};
    return {Min(number), Max(number)};
}

GemMark ScriptCall::GetMark(GemModifier modifier, int number) const {
    auto [first, second] = GetMarkParameters(number);
    // Strike, block and charge gems are strengthened each time they act.
    const bool isStrengthenedNow = modifier == GemModifier::Multiplier || modifier == GemModifier::Heal;
    // These two get their boost once, when the mark is made, and both parameters then hold the
    // same boosted number. Charge gems get theirs in MoveRunner::ChargeFromGems, so boosting them
    // here would count it twice. Parameters that are not both numbers, such as a row's name, pass
    // unchanged.
    if (isStrengthenedNow && IsNumeric(first, second))
        first = second = GetBuffs().ApplyGemModifierEffectBoost(Val(number), IsSecondly(), modifier);
    return {GetOwnerIndex(), modifier, ToBoxedValue(first), ToBoxedValue(second)};
}

GemType ScriptCall::GetMoveColor() const {
    return move.Form->CostType;
}

bool ScriptCall::IsSecondly() const {
    return row.SecondlyEffect;
}

CombatantBuffs ScriptCall::GetBuffs() const {
    return type == ScriptTriggerType::Ability ? owner.GetBuffs() : CombatantBuffs();
}

// A gem takes no aim, so it does not follow a confused owner's last blow.
PlayerState& ScriptCall::GetTarget() const {
    return ability ? fight.targets.GetCurrentTarget(owner) : fight.GetActive(!owner.Type);
}

int ScriptCall::GetOwnerIndex() const {
    return static_cast<int>(owner.Type);
}

PZGameBoard& ScriptCall::GetBoard() const {
    return fight.game.GetBoard();
}

DamageOptions ScriptCall::GetDamageOptions() const {
    // The source is the owner even for a gem, but the move is then null.
    return {.cause = ability ? HealthCause::Move : HealthCause::GemModifier, .source = &owner, .move = ability};
}

int ScriptCall::ApplyDamage(PlayerState& player, int damage) const {
    // Zero damage does not reach the health rules at all, while a negative amount does, as
    // healing.
    return damage == 0 ? 0 : fight.health.ApplyDamage(player, damage, GetDamageOptions());
}
