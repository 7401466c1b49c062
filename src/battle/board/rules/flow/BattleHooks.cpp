#include "battle/board/rules/flow/BattleHooks.h"

#include "battle/board/rules/flow/PZGame.h"

int BattleHooks::GetPlayerTurnCount(const PZGame& game) const {
    return game.GetBoard().endedTurnCount;
}

void BattleHooks::OnReady(PZGame& game) {
    if (game.GetEnding() != PZGame::Ending::Open) return;
    game.BeginTurn();
    game.AcceptMoves();
}

void BattleHooks::OnSettled(PZGame& game) {
    if (game.HasTurnBegun() && game.GetEnding() == PZGame::Ending::Open) game.AcceptMoves();
}
