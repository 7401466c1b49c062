#pragma once

#include "battle/fight/rules/records/PinRecords.h"
#include "core/util/PlayerType.h"

class FightCues;
class FightState;

/// The tug-of-war between the sides, which only moves push. The user's wrestler is pinned at notch 0, and the
/// opponent's at the last notch. It stands still while it is frozen, in a submission, during passives and after the
/// match, and it stops one notch short of a wrestler who cannot be pinned.
class PinMeter {
public:
    PinMeter(const FightState& state, FightCues& cues, int notchCount);

    int GetNotchCount() const { return notchCount; }
    int GetCurrentNotchIndex() const { return currentNotchIndex; }
    int GetNotchesLeftToPin(PlayerType side) const;
    bool IsPlayerPinned(PlayerType side) const { return GetNotchesLeftToPin(side) == 0; }
    bool IsFrozen() const { return frozenForAbilityUsage || freezeCounter > 0; }
    int GetFreezeCounter() const { return freezeCounter; }

    /// A positive count moves it towards pinning the opponent.
    void IncrementNotchIndex(int notches) { MoveBy(notches, PinMeterCause::Move); }
    void ForcePin(PlayerType side);
    /// No lock holds this back, or a pin that is over would begin again.
    void Center();
    /// The handle keeps its relative place. A meter has at least three notches; 0 stands for as many as at first.
    void SetNotchCount(int count);

    void AddFreezeCounter(int turns);
    /// Locks it until the next turn begins.
    void FreezeForAbilityUsage() { frozenForAbilityUsage = true; }
    /// A turn begins.
    void ProcessPinMeterFreeze();

private:
    void MoveBy(int notches, PinMeterCause cause);
    void Set(int index, PinMeterCause cause);

    const FightState& state;
    FightCues& cues;
    const int usualNotchCount;
    int notchCount = usualNotchCount;
    int currentNotchIndex = notchCount / 2;
    int freezeCounter = 0;
    bool frozenForAbilityUsage = false;
};
