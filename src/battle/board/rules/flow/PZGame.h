#pragma once

#include <memory>
#include <span>

#include "battle/board/rules/battle/DWGameBoard.h"
#include "battle/board/rules/core/GemMatch.h"
#include "battle/board/rules/flow/BattleHooks.h"
#include "battle/board/rules/flow/BlockDropper.h"
#include "battle/board/rules/flow/BoardFiller.h"
#include "battle/board/rules/flow/BoardScript.h"
#include "battle/board/rules/flow/BoardTimeline.h"
#include "battle/board/rules/flow/MatchFinder.h"
#include "battle/board/rules/flow/SpawnLimits.h"
#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelBoardDef.h"
#include "battle/board/rules/powers/BlastTallies.h"
#include "engine/base/Event.h"
#include "engine/routines/Waits.h"

/// One attempt at a level: takes the player's moves, runs what they set off on the board's own clock, and counts the
/// turns. It needs no scene. Whoever shows it calls `Advance` every frame and listens to `changed`; to start again,
/// make a new one.
class PZGame {
public:
    enum class PuzzleState {
        None,
        Ready,  ///< at rest without accepting moves: between turns, after an ability, and when the level is over
        Play,   ///< waits for a move
        SwapBlocks,
        InvalidMove_SwapBlocks,
        InvalidMove_UndoSwap,
        DestroyExistingMatches,
        DestroyBlocks,  ///< pieces fall as soon as no token is left
        WaitForBlocksToDrop,
        BottomDestroy,
        EndTurn,
        NextTurn,
        KeepTurn,
        Reshuffling,
        Stopped,
        GameOver,  ///< no move is left, and a shuffle makes none
    };

    enum class Ending { Open, Won, OutOfMoves, Stuck };

    enum class MoveResult {
        Played,
        NotNow,   ///< it is not the player's turn, or the pieces are still falling: the same touch may work later
        Refused,  ///< the piece cannot be touched
        NoMatch,  ///< it shakes, or is swapped there and back
    };

    struct Options {
        GameMode gameMode = GameMode::Tap1ToMatch2;
        uint64_t seed = 0;
        bool allowDiagonalDropping = false;
        /// They outlive the game. Without them the board runs alone.
        BattleHooks* hooks = nullptr;
    };

    /// The record, entry by entry in order, at the end of `Advance` and `RunToEnd`. A listener must not destroy the
    /// game.
    Event<const BoardChange&> changed;
    /// The player has skipped what is going on: whoever shows the record plays no effect, flight or sound.
    bool ForceSilent = false;

    /// Throws when an obstacle or a tile cannot read its keys.
    PZGame(std::shared_ptr<const LevelBoardDef> level, Options options);
    PZGame(const PZGame&) = delete;
    ~PZGame();

    /// Fills the board.
    void StartGame();
    void StopGame();
    /// A game of its own, without hooks and script, that starts from this one's board. It shares the battle's
    /// timed effects, and must not outlive them. Throws while the board is busy.
    std::unique_ptr<PZGame> CopyForLookAhead(uint64_t seed) const;

    // Time.

    void Advance(double seconds);
    /// Advances until everything is at rest, or waits for a token that is held outside.
    void RunToEnd();
    /// The board's clock, with the part of a tick that `Advance` has left over.
    double GetTime() const { return timeline.GetTime() + leftOverTime; }
    /// A move or an ability is being played out. Pieces may still be falling when it is not.
    bool IsBusy() const;
    /// Nothing runs, and the last piece has landed.
    bool IsSettled() const;

    // The player.

    /// Whether a finger may make a move now.
    bool CanAcceptUserInput() const { return puzzleState == PuzzleState::Play && hooks.CanAcceptUserInput(); }
    MoveResult Tap(CellIndex cell);
    MoveResult Swap(CellIndex from, CellIndex to);
    MoveResult PlayMove(const PossibleMove& move);
    /// Whether a touch on this cell is refused: by the tutorial, by its tile or by its piece.
    bool ShouldIgnoreGridCellInput(CellIndex cell, DestroyType destroyType = DestroyType::ColorMatch) const;
    /// Valid until the board changes.
    const std::vector<PossibleMove>& GetPossibleMoves() const;

    // The turn.

    PuzzleState GetPuzzleState() const { return puzzleState; }
    bool IsReady() const { return puzzleState == PuzzleState::Ready; }
    /// In `Ready`: tells the pieces that a turn begins. It does nothing in a turn that has begun.
    void BeginTurn();
    bool HasTurnBegun() const { return hasTurnBegun; }
    /// Leads from `Ready` to `Play`. A board without a move is shuffled first, and settles again.
    void AcceptMoves();
    /// For whoever changes the board from outside. Once no token is left, pieces fall and cascade; then the game is
    /// `Ready`, `settled` is done, and `BattleHooks::OnSettled` lets the turn go on. A move that is being played out
    /// goes on as it would, and `settled` is done when its pieces have next fallen.
    void SettleAndKeepTurn(Completion settled = {});
    /// The same at the cost of the turn, which ends as after a move.
    void SettleAndEndTurn() { Settle(PuzzleState::EndTurn); }
    /// Both stop whatever runs, and keep the turn. The first moves the gems about, the second replaces them.
    void Shuffle(bool showBanner);
    void Reshuffle();
    /// -1 until the board is filled.
    int GetTurnCount() const { return turnCount; }
    void AddTurnCount(int amount) { turnCount += amount; }
    void AddExtraMoves(int count) { extraMoves += count; }
    /// -1 without a limit.
    int GetMovesLeft() const;
    /// The two cells of the last swap, or the last tapped cell twice.
    std::array<CellIndex, 2> GetSwappedGridCells() const { return swappedGridCells; }
    int GetCascadeCount() const { return cascadeCount; }
    /// `Open` while a move is still being played out.
    Ending GetEnding() const;

    // For all that works on the board: obstacles, power gems, abilities.

    BoardToken TakeToken() { return timeline.TakeToken(); }
    /// Runs on the board's clock, at once up to its first wait. It waits with `Seconds`, and with `Until` only for
    /// tokens; never for a frame.
    void StartRoutine(Routine routine) { timeline.StartRoutine(std::move(routine)); }
    /// Until the pieces in these cells have landed.
    static Routine WaitForRest(PZGame* game, CellSet cells);
    /// An empty match that lives until the next turn begins.
    GemMatch& NewMatch();
    /// The matches that were played in this turn, and what abilities have destroyed in it.
    std::span<GemMatch* const> GetMatchList() const { return matchList; }
    void AddToMatchList(GemMatch& match) { matchList.push_back(&match); }

    /// The last gem that took the place of a destroyed piece, such as a newborn power gem; null once it has left.
    PZGameBlock* GetLastSpawnedBlock() const { return board.FindBlock(lastSpawnedBlock); }

    /// A blow against a piece. A power gem goes off; a piece with a `respawnGemType` is followed by that gem.
    void DestroyBlock(PZGameBlock& block, const Hit& hit);
    /// A blow against a cell: its tile takes it, or else its piece.
    void DestroyGridCell(CellIndex cell, const Hit& hit);
    /// The same as one step of something that sweeps the board: adds the cell to the hit's match, spares pieces whose
    /// end is under way, and hits a `oneHitPerPowerGem` piece once for each `usedGridCells`. False when it spared it.
    bool DestroyBlockDirectional(CellIndex cell, const Hit& hit, CellSet* usedGridCells = nullptr);
    /// Lets pieces fall and fills up, whatever tokens are held.
    void DropBlocks();

    // Its parts.

    DWGameBoard& GetBoard() { return board; }
    const DWGameBoard& GetBoard() const { return board; }
    const LevelBoardDef& GetLevel() const { return *level; }
    const BoardTimes& GetTimes() const { return level->content->GetTimes(); }
    GameMode GetGameMode() const { return gameMode; }
    BattleHooks& GetHooks() const { return hooks; }
    /// Null for none.
    const BattleEffects* GetBattleEffects() const { return sharedEffects ? sharedEffects : hooks.GetBattleEffects(); }
    BoardScript& GetScript() { return script; }
    BlastTallies& GetBlastTallies() { return blastTallies; }
    const BlastTallies& GetBlastTallies() const { return blastTallies; }
    BlockDropper& GetDropper() { return dropper; }
    MatchFinder GetMatchFinder() const { return {board, gameMode}; }
    SpawnLimits GetSpawnLimits() const { return SpawnLimits(*this); }

private:
    friend class PZGameBlock;

    PZGame(const PZGame& original, uint64_t seed);
    PZGame(std::shared_ptr<const LevelBoardDef> level, Options options, std::nullptr_t unbuilt);

    void RunUntil(double time);
    void PublishChanges();
    bool UpdatePuzzleState();
    void Settle(PuzzleState nextState);
    void EnterPlay();
    void EnterReady();
    void EnterGameOver();
    void OnDropBlocksDone();
    void EnterNextState();
    void EndTurn();
    void NextTurn();
    void StopEverything();
    static Routine ProcessEndOfTurnEffects(PZGame* game, std::vector<PZGameBlock*> blocks);
    static Routine ShuffleBoard(PZGame* game, bool showBanner);

    MoveResult Refuse(CellIndex cell, MoveResult result);
    void OnMatchMade();
    bool IsStillFalling(const GemMatch& match) const;
    void OnDestroyMatch(GemMatch& match, CellSet allMatched);
    void DestroyGemMatch(GemMatch& match);
    void DestroyBottomDestroyedBlocks();
    static Routine DestroyExistingMatches(PZGame* game);
    void OnBlockDestroyed(PZGameBlock& block, const Hit& hit);
    int CountAsDestroyed(const PZGameBlock& block, const Hit& hit);
    void ProcessAdjacentMatches(CellIndex cell, const Hit& hit);

    std::shared_ptr<const LevelBoardDef> level;
    GameMode gameMode;
    BattleHooks& hooks;
    /// Of a copy: the effects of the battle that it was copied from.
    const BattleEffects* sharedEffects = nullptr;
    BoardTimeline timeline;
    DWGameBoard board;
    BlockDropper dropper;
    BoardFiller filler;
    BoardScript script;
    BlastTallies blastTallies;

    PuzzleState puzzleState = PuzzleState::None;
    PuzzleState nextStateAfterDropBlocks = PuzzleState::None;
    int turnCount = -1;
    int extraMoves = 0;
    int cascadeCount = 0;
    int dropsInARow = 0;
    bool hasTurnBegun = false;
    bool isTurnEnding = false;
    std::vector<Completion> waitingForSettle;
    double leftOverTime = 0;
    BlockSerial lastSpawnedBlock = 0;
    std::array<CellIndex, 2> swappedGridCells{noCell, noCell};

    std::vector<std::unique_ptr<GemMatch>> matches;
    size_t usedMatchCount = 0;
    std::vector<GemMatch*> matchList;
    std::vector<BoardChange> spareRecord;
    mutable std::vector<PossibleMove> possibleMoves;
    mutable unsigned possibleMovesRevision = 0;
};
