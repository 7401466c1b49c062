#pragma once

#include "engine/base/EnumNames.h"
#include "engine/base/Event.h"
#include "engine/routines/Routine.h"

class BattleEffects;
class PZGame;

/// Where an attempt at a level stands.
enum class LevelPhase {
    Filling,
    Waiting,  ///< The board is filled, and waits for `LevelRun::Begin`.
    PreGamePowerups,
    Turn,  ///< The player may move, or use the power or a booster.
    PlayingMove,
    UsingPower,
    ChoosingTarget,  ///< A booster waits for `Boosters::ChooseTarget`.
    UsingPowerup,    ///< A booster is being paid for, or acts.
    DroppingBonuses,
    OutOfMoves,  ///< The level is lost, unless `LevelRun::ContinueGame` comes.
    Stuck,       ///< The level is lost: no move is possible, and a shuffle makes none.
    Won,         ///< The goals are met, and the run waits for `BonusStage::Start`.
    BonusStage,
    Finished,  ///< The level is won, and its score is final.
    Stopped,
};
ENUM_NAMES(LevelPhase, Filling, Waiting, PreGamePowerups, Turn, PlayingMove, UsingPower, ChoosingTarget, UsingPowerup,
           DroppingBonuses, OutOfMoves, Stuck, Won, BonusStage, Finished, Stopped);

/// The phases of a level and its turns. Whatever has worked on the board, a move, a power or a booster, ends in
/// `HandTurnOn`. Only a move spends a move.
class TurnCycle {
public:
    /// The picture is a little behind the rules: pieces may still be falling, and flying to their goals.
    Event<LevelPhase> phaseChanged;

    TurnCycle(PZGame& game, BattleEffects& effects) : game(game), effects(effects) {}

    LevelPhase GetPhase() const { return phase; }
    /// Whether the power or a booster may start now.
    bool IsPlayersTurn() const;
    /// It is true from `Won` on, until the level is played on.
    bool IsWon() const { return isWon; }
    /// How often more than one power gem went off between two chances to move.
    int GetPowerComboTally() const { return powerComboTally; }

    /// For developers: ends the level in the player's turn as won or as out of moves, whatever the board says.
    void ForceEnding(bool won);

    // For the other parts of the run.

    void SetPhase(LevelPhase next);
    /// Runs `work` in that phase once all pieces have landed. However it ends, the board settles afterwards.
    void RunAction(LevelPhase during, Routine work);
    /// Ends the level when its goals are met or its moves are spent, and else lets the player move.
    void HandTurnOn();
    /// After `Finished`: from now on, only the moves end the level.
    void PlayOn();

private:
    void UpdatePowerComboTally();

    PZGame& game;
    BattleEffects& effects;
    LevelPhase phase = LevelPhase::Filling;
    bool isWon = false;
    bool isPlayedOn = false;
    int powerComboTally = 0;
    int powerGemsCounted = 0;
};
