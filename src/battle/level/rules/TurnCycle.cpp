/*
 * Moves a level from phase to phase and decides after each action whether it is won, lost or goes
 * on. `RunAction` wraps work in a routine that holds the board, and `HandTurnOn` checks the goals
 * first and the moves second, so a win on the last move counts.
 */
#include "battle/level/rules/TurnCycle.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/DWBattleEffect.h"

namespace {

Routine HoldBoardFor(PZGame* game, Routine work) {
    // The token lives in the coroutine's frame, so it is held until the work ends or the routine
    // is destroyed.
    const BoardToken token = game->TakeToken();
    const CellSet all = game->GetBoard().GetCells();
    co_await PZGame::WaitForRest(game, all);
    co_await std::move(work);
}

}  // namespace

bool TurnCycle::IsPlayersTurn() const {
    return phase == LevelPhase::Turn && game.GetPuzzleState() == PZGame::PuzzleState::Play;
}

void TurnCycle::SetPhase(LevelPhase next) {
    if (phase == next || phase == LevelPhase::Stopped) return;
    phase = next;
    phaseChanged.Raise(next);
}

void TurnCycle::ForceEnding(bool won) {
    if (!IsPlayersTurn()) return;
    isWon = won;
    SetPhase(isWon ? LevelPhase::Won : LevelPhase::OutOfMoves);
}

void TurnCycle::RunAction(LevelPhase during, Routine work) {
    game.SettleAndKeepTurn();
    SetPhase(during);
    // The phase differs when the run is `Stopped` or a listener has changed it; the work is then
    // dropped unplayed.
    if (phase == during) game.StartRoutine(HoldBoardFor(&game, std::move(work)));
}

void TurnCycle::HandTurnOn() {
    UpdatePowerComboTally();
    isWon = !isPlayedOn && game.GetEnding() == PZGame::Ending::Won;
    if (isWon) return SetPhase(LevelPhase::Won);
    if (game.GetMovesLeft() == 0) return SetPhase(LevelPhase::OutOfMoves);
    // A power or a booster comes back here within a turn that has begun, and must not begin
    // another one.
    if (!game.HasTurnBegun()) {
        effects.RemoveExpiredBattleEffects(game.GetTurnCount());
        game.BeginTurn();
    }
    // A board without a move shuffles itself now, and comes back here when it has settled.
    game.AcceptMoves();
    if (game.GetPuzzleState() == PZGame::PuzzleState::Play) SetPhase(LevelPhase::Turn);
}

void TurnCycle::PlayOn() {
    isWon = false;
    isPlayedOn = true;
}

void TurnCycle::UpdatePowerComboTally() {
    const int total = game.GetBlastTallies().GetPowerUsedCount();
    // With 2 gems counted before and 5 now, the difference is 3, which adds one combo, not three.
    if (total - std::exchange(powerGemsCounted, total) > 1) ++powerComboTally;
}
