#pragma once

#include "battle/fight/rules/records/PinRecords.h"

struct Fight;
struct HoldState;

/// Pins and submission holds: how they begin, what each held turn brings, and how they end. Only a wrestler in the
/// ring is ever held, and only one at a time.
class FightHolds {
public:
    /// The referee counts to this.
    static constexpr int pinCounts = 3;

    explicit FightHolds(Fight& fight) : fight(fight) {}

    /// Null while both wrestlers in the ring are free.
    PlayerState* GetHeld() const;

    // For scripts.

    /// Drives the meter to the target's end. The pin itself begins when the move is over.
    void ForcePin(const PlayerState& target);
    /// Pushes the meter away from `mover`, further with his buffs or against a target without health.
    void MovePinMeter(const PlayerState& mover, int notches);
    /// Whether he is in the ring, still stands, and nobody is held. Ask before marking the gems.
    bool CanBeHeld(const PlayerState& target) const;
    /// The submission gems are marked already. It does nothing unless he `CanBeHeld`.
    void StartSubmission(PlayerState& target, const HoldState& hold, const AbilityState* move);
    /// Frees him by a move. The end of a pin centres the meter, and that of a hold does not. False when he was free.
    bool KickOut(PlayerState& player);
    void IncreaseDamageWhilePinned(PlayerState& player, int percent);

    // For the turn.

    /// Begins a pin if the meter stands at an end, and tells whether it has.
    bool StartPinIfDue();
    /// The damage of a pinned wrestler's gems goes into kicking out.
    void Struggle(PlayerState& player, int gemDamage);
    /// A held turn is over: the referee counts, or the hold hurts and may end. True when he is counted out.
    bool EndHeldTurn(PlayerState& player);
    /// A wrestler in the ring has fallen, which ends the pin or the hold that he was part of.
    void OnFallen(PlayerState& player);

private:
    void Release(PlayerState& player);
    void Escape(PlayerState& player, bool isByMove);
    void EndSubmissionTurn(PlayerState& player);
    void ReplaceSubmissionGems(const PlayerState& player);
    int CountSubmissionGems() const;
    PinRecord DescribePin(PinRecord::Step step, const PlayerState& player) const;
    HoldRecord DescribeHold(HoldRecord::Step step, const PlayerState& player) const;

    Fight& fight;
    const AbilityState* holdingMove = nullptr;
};
