/*
 * Takes the player's moves and answers whether each was played, refused, or came too early. Both
 * kinds need the state Play and a timeline that is not held. Tap finds and destroys its group at
 * once, while Swap only exchanges the pieces and leaves the lines to UpdatePuzzleState.
 */
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/PowerGems.h"

PZGame::MoveResult PZGame::Tap(CellIndex cell) {
    if (puzzleState != PuzzleState::Play || timeline.IsHeld()) return MoveResult::NotNow;
    if (gameMode != GameMode::Tap1ToMatch2) return MoveResult::Refused;
    if (ShouldIgnoreGridCellInput(cell)) return Refuse(cell, MoveResult::Refused);

    GemMatch& match = NewMatch();
    const bool hasMatch = GetMatchFinder().FindTappedMatch(cell, match);
    match.swappedGridCells = {cell, cell};
    if (!hasMatch || IsStillFalling(match)) {
        // Gives back the match just taken, which works because no other was taken since. A group
        // that is still falling is not shaken, as the same tap can succeed a moment later.
        --usedMatchCount;
        return hasMatch ? MoveResult::NotNow : Refuse(cell, MoveResult::NoMatch);
    }

    swappedGridCells = {cell, cell};
    // The state leaves Play before anyone is told and before pieces go, so no second move can come
    // in between.
    Settle(PuzzleState::EndTurn);
    OnMatchMade();
    OnDestroyMatch(match, match.GetCells());
    DestroyGemMatch(match);
    return MoveResult::Played;
}

PZGame::MoveResult PZGame::Swap(CellIndex from, CellIndex to) {
    if (puzzleState != PuzzleState::Play || timeline.IsHeld()) return MoveResult::NotNow;
    const bool areNeighbors = CellSet::Of(from).GetNeighbors().Contains(to);
    if (gameMode != GameMode::Swap2ToMatch3 || !areNeighbors || !board.GetBlock(to)) return MoveResult::Refused;
    const CellSet swappable = board.GetSwappableCells();
    if (ShouldIgnoreGridCellInput(from) || !swappable.Contains(from)) return Refuse(from, MoveResult::Refused);
    if (!swappable.Contains(to)) return Refuse(to, MoveResult::Refused);

    // Asked before the pieces move, because WouldSwapMatch does the exchange itself on its sets.
    const bool isValid = GetMatchFinder().WouldSwapMatch(from, to);
    swappedGridCells = {from, to};
    // A swap without a match is carried out too; UpdatePuzzleState then swaps the pieces back, and
    // the turn is not used up.
    board.SwapBlocks(from, to, BoardChange::Motion::Swap, GetTimes().swap);
    if (!isValid) {
        puzzleState = PuzzleState::InvalidMove_SwapBlocks;
        return MoveResult::NoMatch;
    }
    script.OnSwapBlocks(from, to, board.currentPlayerIndex, hooks.GetPlayerTurnCount(*this));
    nextStateAfterDropBlocks = PuzzleState::EndTurn;
    puzzleState = PuzzleState::SwapBlocks;
    OnMatchMade();
    return MoveResult::Played;
}

PZGame::MoveResult PZGame::PlayMove(const PossibleMove& move) {
    return move.from == move.to ? Tap(move.from) : Swap(move.from, move.to);
}

bool PZGame::ShouldIgnoreGridCellInput(CellIndex cell, DestroyType destroyType) const {
    const PZGameBlock* block = board.GetBlock(cell);
    if (!script.AllowsTouching(block ? block->GetSerial() : 0)) return true;
    return block && !board.GetGridCell(cell)->AllowDestroyBlock({destroyType, nullptr, block->GetGemType()});
}

const std::vector<PossibleMove>& PZGame::GetPossibleMoves() const {
    // The moves are searched anew only when the revision has changed since the last call. The next
    // search overwrites the list, so callers must not hold on to it while they change the board.
    if (std::exchange(possibleMovesRevision, board.GetRevision()) != board.GetRevision()) {
        GetMatchFinder().FindPossibleMoves(possibleMoves);
    }
    return possibleMoves;
}

PZGame::MoveResult PZGame::Refuse(CellIndex cell, MoveResult result) {
    if (const PZGameBlock* block = board.GetBlock(cell)) board.Record(BoardChange::Kind::Shaken, *block);
    return result;
}

bool PZGame::IsStillFalling(const GemMatch& match) const {
    if (board.GetRestTime() <= board.GetTime()) return false;
    const DWGameBlock::Combination power = PowerGems::GetPowerEffectType(*this, match);
    // The cells that the power would hit must be at rest too, not just the match.
    const CellSet targets = PowerGems::GetPowerGemTargets(*this, power, match.GetTappedGridCell());
    return board.AreAnyBlocksInMotion(match.GetCells() | targets);
}
