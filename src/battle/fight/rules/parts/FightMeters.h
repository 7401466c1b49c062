#pragma once

#include "battle/fight/rules/records/TurnRecords.h"

struct Fight;

/// Changes the meters and cooldowns of moves, and tells the stage of those that have changed.
class FightMeters {
public:
    explicit FightMeters(Fight& fight) : fight(fight) {}

    /// For scripts. A negative amount drains it. Gives what the meter has really gained.
    int FillAbilityMeter(const PlayerState& owner, AbilityState& move, int amount);
    /// Each gem charges the moves of its colour, of all wrestlers of the side who still stand.
    void FillFromGems(PlayerType side, const std::array<int, gemColors.size()>& chargeByColor);
    /// Runs the cooldowns down and gives the charge that comes with every turn.
    void OnBeginTurn(PlayerType side);
    /// Pays for a move, and starts its cooldown.
    void Spend(const PlayerState& owner, AbilityState& move);
    /// Eliminates him, which empties his meters.
    void Eliminate(PlayerState& player);
    /// Lets the costs of all moves follow the buffs.
    void UpdateBoostRelatedValue();

private:
    template <class Change>
    void ChangeMeters(PlayerType side, MeterCause cause, Change change);

    Fight& fight;
};
