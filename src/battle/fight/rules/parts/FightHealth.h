#pragma once

#include "battle/fight/rules/buffs/BuffTypes.h"
#include "battle/fight/rules/records/HealthRecords.h"

struct Fight;

/// What `FightHealth::ApplyDamage` should know of the damage.
struct DamageOptions {
    HealthCause cause = HealthCause::Move;
    /// Who deals it, and with which move. Without a source it counts for the other side's wrestler in the ring.
    PlayerState* source = nullptr;
    const AbilityState* move = nullptr;
    /// Whether the source's buffs on move damage act on it. The rest says which of them do.
    bool isBoosted = false;
    bool secondly = false;
    GemType moveColor = GemType::None;
    AbilityType moveType = AbilityType::None;
};

/// The one place where a combatant's health changes. A wrestler whose health runs out is eliminated by the turn, once
/// the blow or the move is over.
class FightHealth {
public:
    explicit FightHealth(Fight& fight) : fight(fight) {}

    /// A negative damage heals, but not the fallen. Gives the health that he has lost, and tells the stage.
    int ApplyDamage(PlayerState& player, int damage, const DamageOptions& options = {});
    /// The same for a caller whose own record carries the change.
    HealthChange ApplySilently(PlayerState& player, int damage, const DamageOptions& options = {});
    int GetBoostAdjustedDamage(const PlayerState& player, int damage, const DamageOptions& options) const;

private:
    PlayerState& GetSource(const PlayerState& player, const DamageOptions& options) const;

    Fight& fight;
};
