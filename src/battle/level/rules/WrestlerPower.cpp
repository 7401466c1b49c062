/*
 * Fires the wrestler's power when the player may act, the charge is full and this turn has not
 * used it yet. `CheckForPowerUsage` books the use and starts `UsePower`, which aims, announces the
 * shot, waits for it to fly and then lets it act.
 */
#include "battle/level/rules/WrestlerPower.h"

#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/powers/DWPowerScripts.h"

WrestlerPower::WrestlerPower(LevelRun& run, const PowerData* powerData) : state(powerData, &run.effects), run(run) {
    state.charged.Connect(&listener, [this] { ++powerChargedCount; });
}

bool WrestlerPower::CanUse() const {
    // The order matters: `IsCharged` is false without a power, so `powerData` is not null where it
    // is dereferenced.
    return run.turns.IsPlayersTurn() && state.IsCharged() && lastPowerUseTurn < run.game.GetTurnCount() &&
           DWPowerScripts::ShouldUse(run.game, *state.powerData);
}

bool WrestlerPower::CheckForPowerUsage() {
    if (!CanUse()) return false;
    lastPowerUseTurn = run.game.GetTurnCount();
    ++powerUseCount;
    run.turns.RunAction(LevelPhase::UsingPower, UsePower(this));
    return true;
}

Routine WrestlerPower::UsePower(WrestlerPower* power) {
    LevelRun* run = &power->run;
    const BoardToken token = run->game.TakeToken();
    PowerShot shot = DWPowerScripts::Aim(*run, *power->state.powerData);
    shot.windUpSeconds = run->game.GetTimes().powerWindUp;
    shot.flightSeconds = run->game.GetTimes().powerFlight;
    // Cleared before the shot acts, so gems that the shot destroys can count towards the next
    // charge.
    power->state.ClearPowerCharge();
    power->fired.Raise(shot);
    co_await Seconds(shot.windUpSeconds + shot.flightSeconds);
    co_await DWPowerScripts::Act(run, shot);
    co_await Until([&] { return token.IsNewest(); });
    power->finished.Raise();
}
