#pragma once

#include "battle/fight/rules/records/HealthRecords.h"

enum class PinMeterCause {
    Reset,   ///< back to the centre: a wave begins, or a pin or a hold is over
    Move,    ///< a move has pushed it
    Forced,  ///< a finisher has driven it to an end
    Freeze,  ///< only the lock has changed
};

/// The pin meter has moved, or its lock has changed. At notch 0 the user's wrestler is pinned, and at the last notch
/// the opponent's.
struct PinMeterRecord {
    int before = 0;
    int after = 0;
    int notchCount = 0;
    /// The turns for which it stays locked.
    int freezeCounter = 0;
    PinMeterCause cause = PinMeterCause::Move;
};

/// One step of a pin. The pinned side takes up to three turns in a row, and the referee counts after each. The
/// wrestler kicks out once the damage of the gems that he has cleared has brought `damageLeft` down to 0.
struct PinRecord {
    enum class Step {
        Cover,     ///< the pin begins
        Struggle,  ///< he has cleared gems, and `progress` has come off `damageLeft`
        Count,     ///< the referee says `count`; three is followed by an `EliminationRecord`
        KickOut,   ///< he is free
    };

    Step step = Step::Cover;
    const PlayerState* who = nullptr;
    const PlayerState* by = nullptr;
    /// How far the referee has counted, from 0 to 3.
    int count = 0;
    /// It is what his side has suffered in the turn of the cover.
    int damageNeeded = 0;
    int damageLeft = 0;
    int progress = 0;
    /// What moves and consumables add to the damage of his gems in this pin.
    int bonusPercent = 0;
    /// He has kicked out with a move or a consumable, and not with gems.
    bool isByMove = false;
};

/// One step of a submission hold. The held side takes turn after turn, and suffers after each, until no submission
/// gem is left on the board. A wrestler whose health runs out gets an `EliminationRecord`.
struct HoldRecord {
    enum class Step {
        Grip,     ///< the hold begins, and its gems are marked
        Squeeze,  ///< a held turn is over, and `health` says what it has cost
        Escape,   ///< he is free
    };

    Step step = Step::Grip;
    const PlayerState* who = nullptr;
    const PlayerState* by = nullptr;
    /// The move that holds him; it may be null.
    const AbilityState* move = nullptr;
    int gemsAtStart = 0;
    int gemsLeft = 0;
    /// It is `None` when the gems have kept their colours.
    GemType color = GemType::None;
    int damagePerTurn = 0;
    HealthChange health = {};
    /// He has escaped with a move or a consumable.
    bool isByMove = false;
};
