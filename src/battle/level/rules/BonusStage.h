#pragma once

#include "engine/routines/Routine.h"

class PZGame;
class TurnCycle;

/// The end of a won level: each move that is left becomes a power gem, and all power gems go off for points.
class BonusStage {
public:
    BonusStage(PZGame& game, TurnCycle& turns) : game(game), turns(turns) {}

    /// In `Won`: leads through `BonusStage` to `Finished`.
    void Start();
    /// Plays the rest inside this call, with `PZGame::ForceSilent` set. It earns the same points.
    void Skip();
    int GetUsedMoves() const { return usedMoves; }
    /// After `Finished`: the game goes on without the moves that the stage has used.
    void PlayOn();

    /// The board has settled after a pass.
    void OnSettled();

private:
    int GetMovesToUse() const;
    static Routine PlayPass(BonusStage* stage);

    PZGame& game;
    TurnCycle& turns;
    int usedMoves = 0;
    int passCount = 0;
    bool mayPassAgain = false;
};
