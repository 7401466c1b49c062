#pragma once

#include <optional>
#include <vector>

#include "battle/fight/rules/combat/PlayerState.h"
#include "battle/fight/rules/records/TurnRecords.h"

/// One combatant as far as the show has come. The rules may be ahead, so the HUD reads only what never changes from
/// his `PlayerState`, and takes the rest from the stage's records.
struct ShownCombatant {
    const PlayerState* player = nullptr;
    int hp = 0;
    int maxHP = 0;
    bool isEliminated = false;
    std::vector<StatusLine> effects;
    /// His moves in slot order, without the empty slots, and the passives that count turns.
    std::vector<MeterRecord::Meter> moves;
    std::vector<MeterRecord::Meter> timedPassives;

    explicit ShownCombatant(const PlayerState& state);

    void Take(const MeterRecord::Meter& meter);
    bool IsCritical() const { return !isEliminated && hp * 5 < maxHP; }
    /// Which portrait he wears while he is not attacking.
    CharacterState GetCondition() const;
    bool Has(StatusEffectType effect) const;
    /// The turns until his next passive acts; none if he has no such passive.
    std::optional<int> GetPassiveTurns() const;
};
