#pragma once

#include "battle/fight/rules/records/HealthRecords.h"
#include "core/util/PlayerType.h"

struct Fight;
struct GemHaul;

/// Turns cleared gems into charge and blows, lets a move strike, and takes the fallen out of the fight. Nothing here
/// waits: it decides at once, and the stage catches up.
class FightAttacks {
public:
    explicit FightAttacks(Fight& fight) : fight(fight) {}

    /// The gems of a tap: every wrestler of the side who can act strikes, the one in the ring first.
    void ProcessTap(PlayerType side, const GemHaul& haul);
    /// The gems that a move has cleared: only its owner strikes.
    void ProcessMoveGems(PlayerState& owner, const GemHaul& haul);
    /// Pays for a move and does what its row says before its script runs: damage, an extra turn, a forced pin.
    void BeginMove(PlayerState& owner, AbilityState& move, int consumableSlot);

    /// Eliminates all whose health has run out, and brings their partners in. A held wrestler falls to his hold.
    void CheckForEliminations(FallCause cause = FallCause::Knockout);
    void Eliminate(PlayerState& player, FallCause cause);

private:
    void Collect(PlayerType side, const GemHaul& haul);
    void ProcessAttack(PlayerState& leader, const GemHaul& haul, bool isAfterMove);
    void ApplyHealingGems(PlayerState& player, const GemHaul& haul);

    Fight& fight;
};
