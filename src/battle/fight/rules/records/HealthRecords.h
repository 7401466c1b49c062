#pragma once

#include "battle/board/rules/core/CellSet.h"
#include "battle/board/rules/core/GemType.h"

class AbilityState;
class PlayerState;

/// One combatant's health before and after something. A bar shows `after` when the blow lands.
struct HealthChange {
    const PlayerState* who = nullptr;
    int before = 0;
    int after = 0;
    /// The number to show: damage, or negative for healing. Damage may be more than the health that was left.
    int amount = 0;

    bool IsFatal() const { return before > 0 && after < 1; }
};

/// Why an attack goes to this target.
enum class TargetCause { Chosen, Confusion, Berserk };

/// The plain blow that one wrestler strikes with the gems that his side has just cleared.
struct BlowRecord {
    /// He may be a partner who is not in the ring.
    const PlayerState* attacker = nullptr;
    /// A confused attacker may hit a partner, or himself.
    HealthChange target;
    TargetCause targetCause = TargetCause::Chosen;
    /// From 1 to 4, by the number of gems.
    int tier = 1;
    /// The colour that has dealt the most.
    GemType color = GemType::None;
    /// The team's blows follow each other. A stage that answers as soon as one has landed makes them one combination.
    bool isFirst = true;
    bool isLast = true;
    /// The gems were cleared by his move, and not by a tap. Only he strikes with those.
    bool isAfterMove = false;

    // These are part of the damage already.
    /// His class beats the target's.
    bool hasAdvantage = false;
    float comboMultiplier = 1;
    /// What status effects add to the damage of `color`; it may be negative.
    int boostPercent = 0;
    /// What his side's strike gems have added, and what the target's block gems have taken off.
    int strikeBonus = 0;
    int blocked = 0;
    CellSet strikeGems = {};
    CellSet blockGems = {};
};

enum class MoveKind { Move, Passive, Consumable };

/// A move begins and has been paid for. What its script does follows in records of its own.
struct MoveRecord {
    /// Only a passive may belong to a partner. A consumable is used by the wrestler in the ring.
    const PlayerState* owner = nullptr;
    /// Its `Item` has the name, the level, the picture and the `AnimTrigger`; `Index` is its slot.
    const AbilityState* move = nullptr;
    MoveKind kind = MoveKind::Move;
    /// It is -1 unless the move is a consumable's.
    int consumableSlot = -1;
    /// The move's own damage, whose `amount` may be 0. `who` is always set.
    HealthChange target = {};
    TargetCause targetCause = TargetCause::Chosen;
    bool isFinisher = false;
    /// The grip is shown by the `HoldRecord` that follows, so this needs the banner only.
    bool isSubmission = false;
    /// The owner is pinned or in a hold, and cannot act the move out.
    bool isOwnerHeld = false;
    /// The computer has chosen it, so the player has not seen it coming.
    bool isByComputer = false;
};

enum class HealthCause {
    Move,          ///< the script of a move, a passive or a consumable
    GemModifier,   ///< a heal gem was cleared, or a countdown or a trap went off
    StatusEffect,  ///< bleeding or healing at the start of a turn
};

/// Health changes without a blow or a move's own hit.
struct HealthRecord {
    HealthChange change;
    HealthCause cause = HealthCause::Move;
    /// Who has brought it about, and with which move. Both may be null.
    const PlayerState* source = nullptr;
    const AbilityState* move = nullptr;
};

enum class FallCause {
    Knockout,    ///< a blow, a move or an effect has taken his last health
    Finisher,    ///< the same by a finisher
    Pinfall,     ///< the referee has counted three
    Submission,  ///< he taps out of a hold
};

/// A wrestler is out of the fight. His pin or hold is over, and his health is 0. If a partner is left, a `TagRecord`
/// follows.
struct EliminationRecord {
    const PlayerState* who = nullptr;
    /// The wrestler who is in the ring for the other side.
    const PlayerState* by = nullptr;
    FallCause cause = FallCause::Knockout;
    /// A partner can bleed out on the apron.
    bool wasInRing = true;
    bool wasLastOfTeam = false;
};
