/*
 * Runs a board as a state machine on a timeline. RunUntil lets routines and UpdatePuzzleState work
 * until neither has anything to do, then jumps to the next event. After a move the board destroys,
 * drops and refills until it is quiet, and EnterNextState goes on to what Settle or the move had
 * set: the end of the turn, the next turn or Ready. From there BeginTurn and AcceptMoves open the
 * next turn. Changes gather in board.record and reach listeners only at the end of Advance or
 * RunToEnd.
 */
#include "battle/board/rules/flow/PZGame.h"

#include <climits>
#include <cmath>

#include "battle/board/rules/flow/BoardShuffler.h"
#include "engine/base/Log.h"

namespace {

/// A turn must end even when the spawners make nothing but lines, or pieces that are collected at the bottom.
constexpr int mostDropsInARow = 100;
/// In swap mode the pair that a shuffle plants need not be a move.
constexpr int mostShuffles = 10;
// Together these limit the wait for end-of-turn effects to about 100 * 0.05 = 5 seconds.
constexpr float effectRetryTime = 0.05f;
constexpr int mostEffectRetries = 100;

BattleHooks& GetHooksOfLoneBoard() {
    // One object serves all boards without hooks of their own, the copies of the look-ahead
    // included.
    static BattleHooks hooks;
    return hooks;
}

/// A piece that is told may take others off the board.
template <class Tell>
void TellBlocks(const PZGameBoard& board, CellSet cells, Tell tell) {
    for (const CellIndex cell : cells) {
        if (PZGameBlock* block = board.GetBlock(cell)) tell(*block);
    }
}

}  // namespace

// Sets up the parts without filling the board, so that the others can either build it or copy it.
// The board gets `*this->level` because the parameter of the same name has been moved from by
// then.
PZGame::PZGame(std::shared_ptr<const LevelBoardDef> level, Options options, std::nullptr_t)
    : level(std::move(level)),
      gameMode(options.gameMode),
      hooks(options.hooks ? *options.hooks : GetHooksOfLoneBoard()),
      board(*this, *this->level, timeline, options.seed),
      dropper(board, options.allowDiagonalDropping),
      filler(*this, board) {}

PZGame::PZGame(std::shared_ptr<const LevelBoardDef> level, Options options)
    : PZGame(std::move(level), options, nullptr) {
    board.Build();
}

// No hooks are passed on, so moves tried on the copy do not reach the real battle. Cascades,
// matches and waiting completions are not copied, which is why CopyForLookAhead refuses a busy
// board.
PZGame::PZGame(const PZGame& original, uint64_t seed)
    : PZGame(original.level, {original.gameMode, seed, original.dropper.AllowsDiagonalDropping()}, nullptr) {
    sharedEffects = original.GetBattleEffects();
    board.CopyFrom(original.board);
    filler.CopyFrom(original.filler);
    puzzleState = original.puzzleState;
    turnCount = original.turnCount;
    hasTurnBegun = original.hasTurnBegun;
    extraMoves = original.extraMoves;
}

PZGame::~PZGame() {
    // Routines hold plain pointers to this game, so they are ended while its members still exist.
    timeline.Reset();
}

void PZGame::StartGame() {
    if (puzzleState != PuzzleState::None) return;
    board.currentPlayerIndex = hooks.GetCurrentPlayerIndex();
    filler.FillFirstTime();
    Settle(PuzzleState::Ready);
}

void PZGame::StopGame() {
    StopEverything();
    waitingForSettle.clear();
    puzzleState = PuzzleState::Stopped;
}

std::unique_ptr<PZGame> PZGame::CopyForLookAhead(uint64_t seed) const {
    if (IsBusy()) Throw("A board cannot be copied while a move is played out");
    return std::unique_ptr<PZGame>(new PZGame(*this, seed));
}

// Time moves in whole ticks and the rest is carried over, so the frame rate does not change the
// play. At 10 ticks a second, Advance(0.25) would run 0.2 seconds and keep 0.05 for the next call.
void PZGame::Advance(double seconds) {
    const double wanted = leftOverTime + seconds;
    const double wholeTicks = std::floor(wanted * BoardTimeline::ticksPerSecond) / BoardTimeline::ticksPerSecond;
    const double end = timeline.GetTime() + wholeTicks;
    RunUntil(end);
    timeline.SetTime(end);
    leftOverTime = wanted - wholeTicks;
    PublishChanges();
}

void PZGame::RunToEnd() {
    RunUntil(std::numeric_limits<double>::max());
    // The last event may come before the last piece has landed, so the clock is moved on to where
    // all are at rest.
    timeline.SetTime(board.GetRestTime());
    PublishChanges();
}

bool PZGame::IsSettled() const {
    return !IsBusy() && board.GetRestTime() <= timeline.GetTime();
}

bool PZGame::IsBusy() const {
    // In these states the board waits for a call from outside. The others go on by themselves and
    // count as busy.
    const bool isWaiting = puzzleState == PuzzleState::None || puzzleState == PuzzleState::Ready ||
                           puzzleState == PuzzleState::Play || puzzleState == PuzzleState::Stopped ||
                           puzzleState == PuzzleState::GameOver;
    return !isWaiting || timeline.IsHeld() || timeline.HasRoutines();
}

void PZGame::RunUntil(double time) {
    // A routine and a state step can each give the other work at the same instant, so both must be
    // idle before time moves. The state steps only when no routine had anything to run.
    while (true) {
        while (timeline.RunRoutines() || UpdatePuzzleState()) continue;
        const double next = timeline.GetNextEventTime();
        if (next > time) return;
        timeline.SetTime(next);
    }
}

void PZGame::PublishChanges() {
    if (!changed.HasListeners()) return board.record.clear();
    // What listeners do to the board goes into a fresh record.
    std::vector<BoardChange> changes = std::exchange(board.record, std::move(spareRecord));
    for (const BoardChange& change : changes) changed.Raise(change);
    changes.clear();
    // The emptied vector is kept, so the two take turns and their memory is reused.
    spareRecord = std::move(changes);
}

// Takes one step and returns true if it did something, so that RunUntil asks again. A held
// timeline stops it.
bool PZGame::UpdatePuzzleState() {
    if (timeline.IsHeld()) return false;
    switch (puzzleState) {
    case PuzzleState::SwapBlocks:
    case PuzzleState::DestroyExistingMatches:
        // Set before the routine starts, so that the board drops as soon as the routine and its
        // hold are over.
        puzzleState = PuzzleState::DestroyBlocks;
        StartRoutine(DestroyExistingMatches(this));
        return true;
    case PuzzleState::InvalidMove_SwapBlocks:
        board.SwapBlocks(swappedGridCells[0], swappedGridCells[1], BoardChange::Motion::Swap, GetTimes().swap);
        puzzleState = PuzzleState::InvalidMove_UndoSwap;
        return true;
    case PuzzleState::InvalidMove_UndoSwap:
        // If someone waits for the board to settle, it goes through a drop so that they are told.
        waitingForSettle.empty() ? EnterPlay() : Settle(PuzzleState::KeepTurn);
        return true;
    case PuzzleState::DestroyBlocks:
        DropBlocks();
        // Swap mode looks for lines only once all pieces lie still. Tap mode goes on while they
        // fall, which is why Tap checks the tapped group for motion.
        if (gameMode == GameMode::Swap2ToMatch3) timeline.HoldUntil(board.GetRestTime());
        puzzleState = PuzzleState::WaitForBlocksToDrop;
        return true;
    case PuzzleState::WaitForBlocksToDrop: OnDropBlocksDone(); return true;
    case PuzzleState::BottomDestroy: DestroyBottomDestroyedBlocks(); return true;
    case PuzzleState::EndTurn: EndTurn(); return true;
    case PuzzleState::NextTurn: NextTurn(); return true;
    default: return false;
    }
}

void PZGame::EnterPlay() {
    puzzleState = PuzzleState::Play;
    cascadeCount = 0;
    if (!GetPossibleMoves().empty()) return;
    // Lines that lie there still are those of a cascade without end, which a shuffle would only start again.
    if (GetMatchFinder().FindMatchedCells().IsEmpty()) return Shuffle(true);
    EnterGameOver();
}

void PZGame::EnterGameOver() {
    puzzleState = PuzzleState::GameOver;
    waitingForSettle.clear();
    hooks.OnStuck();
}

void PZGame::EnterReady() {
    puzzleState = PuzzleState::Ready;
    turnCount = std::max(turnCount, 0);
    // Only NextTurn sets the flag, so the first filling reports no ended turn.
    if (std::exchange(isTurnEnding, false)) board.Record(BoardChange::Kind::TurnEnded).value = turnCount;
    hooks.OnReady(*this);
}

void PZGame::Settle(PuzzleState nextState) {
    nextStateAfterDropBlocks = nextState;
    puzzleState = PuzzleState::DestroyBlocks;
}

// Fails at once when the game is over or stopped. When the board is already at work, the
// completion just joins the list and is told by the settling under way; only an idle board is set
// going.
void PZGame::SettleAndKeepTurn(Completion settled) {
    if (puzzleState == PuzzleState::Stopped || puzzleState == PuzzleState::GameOver) return settled.Fail();
    if (settled.IsPending()) waitingForSettle.push_back(std::move(settled));
    if (puzzleState == PuzzleState::Play || IsReady()) Settle(PuzzleState::KeepTurn);
}

void PZGame::DropBlocks() {
    while (!board.GetEmptyCells().IsEmpty()) {
        dropper.DropBlocks();
        // Stops when the filler adds nothing, since holes that cannot be filled would keep the
        // loop running for ever.
        if (!filler.Refill()) return;
    }
}

void PZGame::OnDropBlocksDone() {
    // The first 100 drops in a row may lead to more; the 101st ends the chain even if lines or
    // pieces at the bottom remain.
    if (++dropsInARow > mostDropsInARow) return EnterNextState();
    if (gameMode == GameMode::Swap2ToMatch3) {
        if (GetMatchFinder().FindMatchedCells().IsEmpty()) return EnterNextState();
        ++cascadeCount;
        puzzleState = PuzzleState::DestroyExistingMatches;
        return;
    }
    const CellSet atBottom = dropper.GetBottomDestroyedBlocks();
    if (atBottom.IsEmpty()) return EnterNextState();
    // Waits only for the pieces at the bottom, not for the whole board.
    timeline.HoldUntil(board.GetRestTime(atBottom));
    puzzleState = PuzzleState::BottomDestroy;
}

void PZGame::EnterNextState() {
    dropsInARow = 0;
    const PuzzleState next = std::exchange(nextStateAfterDropBlocks, PuzzleState::None);
    // The list is taken over before anyone is told, because those told may call SettleAndKeepTurn
    // and add to it. The new state is set first as well, so that this call finds the board ready.
    const std::vector<Completion> waiting = std::exchange(waitingForSettle, {});
    puzzleState = next == PuzzleState::KeepTurn ? PuzzleState::Ready : next;
    if (next == PuzzleState::Ready) EnterReady();
    for (const Completion& settled : waiting) settled.Done();
    // Whoever was told may have set more work going, which will settle in its turn.
    if (next == PuzzleState::KeepTurn && IsReady()) hooks.OnSettled(*this);
}

// Works once per turn: the flag stays set until NextTurn clears it, and it is not touched when the
// board is not ready.
void PZGame::BeginTurn() {
    if (!IsReady() || std::exchange(hasTurnBegun, true)) return;
    matchList.clear();
    // Pieces and matches are reused only when no routine is left that could still point to them.
    // matchList, which points to the matches, is emptied before.
    if (!timeline.HasRoutines() && !timeline.IsHeld()) {
        board.pool.Recycle();
        usedMatchCount = 0;
    }
    board.currentPlayerIndex = hooks.GetCurrentPlayerIndex();
    ++board.revision;  // another player may have other moves
    board.tallies.OnBeginTurn();
    TellBlocks(board, board.GetNonGems() | board.GetPowerGems(), [](PZGameBlock& block) { block.OnBeginTurn(); });
}

void PZGame::AcceptMoves() {
    if (IsReady()) EnterPlay();
}

void PZGame::OnMatchMade() {
    hooks.OnMoveMade();
    script.CancelForcedMove();
    board.tallies.OnMatchMade();
    TellBlocks(board, board.GetNonGems(), [](PZGameBlock& block) { block.OnMatchMade(); });
}

void PZGame::EndTurn() {
    // Set before the pieces are told, so that whatever they take away is dropped and refilled
    // before NextTurn.
    Settle(PuzzleState::NextTurn);
    cascadeCount = 0;
    ++board.endedTurnCount;
    TellBlocks(board, board.GetNonGems(), [](PZGameBlock& block) { block.OnEndTurn(); });
    for (const CellIndex cell : board.GetTiledCells() | board.GetGroupCells()) {
        if (Tile* tile = board.GetTile(cell)) tile->OnEndTurn();
        if (Tile* group = board.GetGridCell(cell)->GetGroup()) group->OnEndTurn();
    }
}

void PZGame::NextTurn() {
    ++turnCount;
    hasTurnBegun = false;
    isTurnEnding = true;
    std::vector<PZGameBlock*> acting;
    TellBlocks(board, board.GetNonGems(), [&](PZGameBlock& block) {
        if (block.HasEndOfTurnEffect()) acting.push_back(&block);
    });
    // With nothing to act and nobody waiting, the turn ends without another drop.
    if (acting.empty() && waitingForSettle.empty()) return EnterReady();
    Settle(PuzzleState::Ready);
    StartRoutine(ProcessEndOfTurnEffects(this, std::move(acting)));
}

Routine PZGame::ProcessEndOfTurnEffects(PZGame* game, std::vector<PZGameBlock*> blocks) {
    const BoardToken token = game->TakeToken();
    // Uses the board's own random numbers, so the same seed gives the same order.
    game->board.random.Shuffle(blocks);
    for (int round = 0; round < mostEffectRetries; ++round) {
        // Drops the pieces that have gone or have finished their effect; the rest are asked again
        // after a short wait and given up after the last round.
        std::erase_if(blocks,
                      [](PZGameBlock* block) { return !block->IsOnBoard() || block->ProcessEndOfTurnEffect(); });
        if (blocks.empty()) break;
        co_await Seconds(effectRetryTime);
    }
}

void PZGame::Shuffle(bool showBanner) {
    StopEverything();
    // UpdatePuzzleState has no step for this state, so only the routine can lead out of it.
    puzzleState = PuzzleState::Reshuffling;
    nextStateAfterDropBlocks = PuzzleState::KeepTurn;
    StartRoutine(ShuffleBoard(this, showBanner));
}

Routine PZGame::ShuffleBoard(PZGame* game, bool showBanner) {
    const BoardToken token = game->TakeToken();
    const CellSet all = game->board.GetCells();
    co_await WaitForRest(game, all);
    if (showBanner) {
        game->board.Record(BoardChange::Kind::ShuffleAnnounced, noCell, game->GetTimes().shuffleBanner);
        co_await Seconds(game->GetTimes().shuffleBanner);
    }
    bool isPlayable = false;
    for (int attempt = 0; attempt < mostShuffles && !isPlayable; ++attempt) {
        BoardShuffler::Shuffle(*game, all);
        co_await WaitForRest(game, all);
        // Lines count as playable too, since the drop that follows finds and clears them in swap
        // mode.
        isPlayable = !game->GetPossibleMoves().empty() || !game->GetMatchFinder().FindMatchedCells().IsEmpty();
    }
    if (!isPlayable) co_return game->EnterGameOver();
    game->puzzleState = PuzzleState::DestroyBlocks;
}

void PZGame::Reshuffle() {
    StopEverything();
    // Unlike Shuffle, this replaces the coloured gems instead of looking for a new arrangement,
    // and announces nothing.
    filler.ReplaceColoredGems();
    Settle(PuzzleState::KeepTurn);
}

void PZGame::StopEverything() {
    timeline.Reset();
    // Routines that are cut off may leave pieces marked as being destroyed, so the marks are taken
    // back.
    TellBlocks(board, board.GetHomeCells(), [](PZGameBlock& block) { block.CancelDestruction(); });
}

int PZGame::GetMovesLeft() const {
    if (level->maxMoves < 0) return -1;
    // With 20 moves, 5 extra and 7 turns played, 18 are left. The sum is made in 64 bits so that
    // many extra moves cannot overflow it; a level without a limit gives -1.
    const int64_t left = int64_t{level->maxMoves} + extraMoves - std::max(turnCount, 0);
    return static_cast<int>(std::clamp<int64_t>(left, 0, INT_MAX));
}

// Finished goals are asked for before the moves left, so a level completed with the last move is
// won. While a move is played out, or while the player may move, the answer is Open.
PZGame::Ending PZGame::GetEnding() const {
    if (!IsReady() && puzzleState != PuzzleState::GameOver) return Ending::Open;
    if (board.AreAllGoalsCompleted()) return Ending::Won;
    if (!IsReady()) return Ending::Stuck;
    return GetMovesLeft() == 0 ? Ending::OutOfMoves : Ending::Open;
}

Routine PZGame::WaitForRest(PZGame* game, CellSet cells) {
    const PZGameBoard& board = game->board;
    // Asked again after each wait, since pieces may have been set in motion meanwhile.
    while (board.AreAnyBlocksInMotion(cells)) {
        co_await Seconds(board.GetRestTime(cells) - board.GetTime());
    }
}
