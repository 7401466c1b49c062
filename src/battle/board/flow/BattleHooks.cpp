/*
 * Counts turns by those that have ended on the board, and begins play only while the game's ending
 * is still open.
 */
#include "battle/board/flow/BattleHooks.h"

#include "battle/board/flow/PZGame.h"

int BattleHooks::GetPlayerTurnCount(const PZGame& game) const {
    return game.GetBoard().endedTurnCount;
}

void BattleHooks::OnReady(PZGame& game) {
    if (game.GetEnding() == PZGame::Ending::Open) game.BeginPuzzleGameplay();
}
