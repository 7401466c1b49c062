#include "battle/fight/hud/sides/ShownCombatant.h"

#include <algorithm>

namespace {

MeterRecord::Meter ReadMeter(const PlayerState& owner, const AbilityState& move) {
    return {&owner, &move, move.CostFilled, move.CostFilled, move.MaxFillAmount, move.CurrentCooldown};
}

}  // namespace

ShownCombatant::ShownCombatant(const PlayerState& state)
    : player(&state),
      hp(std::max(state.HP, 0)),
      maxHP(state.MaxHP),
      isEliminated(state.Eliminated()),
      effects(state.statusEffects.GetLines()) {
    for (const std::optional<AbilityState>& move : state.AbilitySet) {
        if (move) moves.push_back(ReadMeter(state, *move));
    }
    for (const AbilityState& passive : state.PassiveAbilitySet) {
        if (passive.Item.CoolDown() > 0 && passive.Item.isPassiveDuringTurn())
            timedPassives.push_back(ReadMeter(state, passive));
    }
}

void ShownCombatant::Take(const MeterRecord::Meter& meter) {
    const auto isSameMove = [&](const MeterRecord::Meter& shown) { return shown.move == meter.move; };
    std::ranges::replace_if(moves, isSameMove, meter);
    std::ranges::replace_if(timedPassives, isSameMove, meter);
}

CharacterState ShownCombatant::GetCondition() const {
    if (isEliminated) return CharacterState::Dead;
    // A defensive move can only be used while he is held.
    const auto isUsable = [](const MeterRecord::Meter& meter) { return meter.IsReady() && !meter.move->IsDefensive(); };
    if (std::ranges::any_of(moves, isUsable)) return CharacterState::Charged;
    return IsCritical() ? CharacterState::Critical : CharacterState::Normal;
}

bool ShownCombatant::Has(StatusEffectType effect) const {
    return std::ranges::find(effects, effect, &StatusLine::type) != effects.end();
}

std::optional<int> ShownCombatant::GetPassiveTurns() const {
    if (timedPassives.empty()) return {};
    return std::ranges::min(timedPassives, {}, &MeterRecord::Meter::cooldown).cooldown;
}
