/*
 * Leads one booster from the player's choice through aiming and payment to its effect on the
 * board. `UsePowerup` stores it in `current`, then waits in `ChoosingTarget` or goes straight to
 * `Pay`. `OnPaid` empties `current` and gives the booster to a routine that `TurnCycle::RunAction`
 * plays. A cancelled aim and a failed payment both end in `Cancel`, which hands the turn on.
 */
#include "battle/level/rules/Boosters.h"

#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/powers/DWPowerupScripts.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "battle/rules/tables/TriggerScriptData.h"

namespace {

// Takes the booster by value, so the coroutine's frame owns it after `OnPaid` has returned. The
// script is not tested for null, because `UsePowerup` has turned away names that `Find` does not
// know.
Routine Act(LevelRun* run, Booster booster, CellIndex target) {
    const DWPowerupScripts::Script& script = *DWPowerupScripts::Find(booster.script);
    run->boosters.used.Raise(booster, target, script.leadTime ? run->game.GetTimes().*script.leadTime : 0);
    co_await script.act(run, booster, target);
}

}  // namespace

Booster Booster::From(const TriggerScriptData& row) {
    const auto param = [&](int number) { return ToText(row.TriggerVal(number).MinVal); };
    return {row.ID, row.ConsumableID(), row.TriggerScript, {param(1), param(2), param(3)}, row.Instructions};
}

Booster Booster::From(const PowerupData& row) {
    return {row.ID, "", row.PowerupScript, {row.Param1, row.Param2, row.Param3}, row.PromptText};
}

bool Boosters::UsePowerup(Booster booster) {
    const DWPowerupScripts::Script* script = DWPowerupScripts::Find(booster.script);
    if (!script || !run.turns.IsPlayersTurn()) return false;
    current = std::move(booster);
    script->getReach ? run.turns.SetPhase(LevelPhase::ChoosingTarget) : Pay(noCell);
    return true;
}

CellSet Boosters::GetReach(CellIndex cell) const {
    const PZGameBoard& board = run.game.GetBoard();
    if (run.GetPhase() != LevelPhase::ChoosingTarget || !board.GetCells().Contains(cell)) return {};
    // `UsePowerup` has set `current` and found a `getReach` before it enters `ChoosingTarget`, so
    // the phase test above covers all three.
    return DWPowerupScripts::Find(current->script)->getReach(board, cell);
}

void Boosters::ChooseTarget(CellIndex cell) {
    if (run.GetPhase() != LevelPhase::ChoosingTarget) return;
    if (cell == noCell) return Cancel();
    if (!GetReach(cell).IsEmpty()) Pay(cell);
}

void Boosters::Pay(CellIndex target) {
    run.turns.SetPhase(LevelPhase::UsingPowerup);
    const Completion paid(&listener, [this, target](Outcome outcome) { OnPaid(outcome, target); });
    // The payment gets a copy, because an answer that comes at once takes the current one away.
    payment ? payment(Booster(*current), paid) : paid.Done();
}

void Boosters::OnPaid(Outcome outcome, CellIndex target) {
    // An answer that comes after `LevelRun::Stop` finds the phase `Stopped` and has no effect.
    if (run.GetPhase() != LevelPhase::UsingPowerup) return;
    if (outcome != Outcome::Done) return Cancel();
    Booster booster = *std::exchange(current, std::nullopt);
    ++powerupUseTally[booster.id];
    run.power.AllowAnotherUse();
    // The phase is `UsingPowerup` already, so `RunAction` raises no second `phaseChanged`, but
    // still starts the work.
    run.turns.RunAction(LevelPhase::UsingPowerup, Act(&run, std::move(booster), target));
}

void Boosters::Cancel() {
    current.reset();
    run.turns.HandTurnOn();
}
