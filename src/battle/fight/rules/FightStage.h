#pragma once

#include "battle/fight/rules/abilities/MoveShows.h"
#include "battle/fight/rules/records/HealthRecords.h"
#include "battle/fight/rules/records/PinRecords.h"
#include "battle/fight/rules/records/TurnRecords.h"
#include "engine/base/Completion.h"

/// Whoever shows a fight. It is told what has been decided, one record at a time and in order: the next record comes
/// once `done` was answered or dropped. What is shown alongside the rest is answered at once, as all is by default.
///
/// The rules may be ahead of the show, so bars show the values of the records. A record lives until its answer. Its
/// pointers to the user's combatants and their moves stay valid for the whole fight, and those to opponents until
/// `ShowWaveCleared` is answered. A stage never changes the fight, but for the commands of `FightDirector`.
class FightStage {
public:
    virtual ~FightStage() = default;

    /// A wave's combatants have been made, and the first who has health is in the ring. Read both teams from the
    /// director now: nothing runs until the answer. The first wave's answer ends the entrance.
    virtual void ShowWave(const WaveRecord&, Completion done) { done.Done(); }
    /// The wave's last opponent is out, and another wave follows. Let go of the opponents before answering.
    virtual void ShowWaveCleared(const WaveRecord&, Completion done) { done.Done(); }
    virtual void ShowTurn(const TurnRecord&, Completion done) { done.Done(); }
    /// The fight waits for the player, or with `None` has stopped waiting. All that came before has been shown.
    virtual void ShowPrompt(const FightPrompt&, Completion done) { done.Done(); }
    /// The answer lets it tap, so this is where the computer takes its time.
    virtual void ShowComputerTap(const ComputerTapRecord&, Completion done) { done.Done(); }

    /// It comes while the new gems are still falling.
    virtual void ShowHaul(const HaulRecord&, Completion done) { done.Done(); }
    virtual void ShowBlow(const BlowRecord&, Completion done) { done.Done(); }
    virtual void ShowMove(const MoveRecord&, Completion done) { done.Done(); }
    virtual void ShowHealth(const HealthRecord&, Completion done) { done.Done(); }
    virtual void ShowMeters(const MeterRecord&, Completion done) { done.Done(); }
    virtual void ShowStatus(const StatusRecord&, Completion done) { done.Done(); }

    virtual void ShowStamps(const MoveStamps&, Completion done) { done.Done(); }
    virtual void ShowMeterFlight(const MeterFlight&, Completion done) { done.Done(); }
    /// The computer has made one more pick. The answer lets it make the next; stamps follow the last.
    virtual void ShowComputerPick(const MoveSelection&, Completion done) { done.Done(); }

    virtual void ShowPinMeter(const PinMeterRecord&, Completion done) { done.Done(); }
    virtual void ShowPin(const PinRecord&, Completion done) { done.Done(); }
    virtual void ShowHold(const HoldRecord&, Completion done) { done.Done(); }

    virtual void ShowTag(const TagRecord&, Completion done) { done.Done(); }
    virtual void ShowElimination(const EliminationRecord&, Completion done) { done.Done(); }
    /// The user's last wrestler gets up again, free and with full health.
    virtual void ShowRevival(const HealthChange&, Completion done) { done.Done(); }
    virtual void ShowLineUp(const LineUpRecord&, Completion done) { done.Done(); }
    /// The last record. Its answer makes the fight over.
    virtual void ShowEnd(const EndRecord&, Completion done) { done.Done(); }
};
