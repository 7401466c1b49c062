#pragma once

#include <vector>

#include "battle/board/rules/core/CellSet.h"
#include "battle/level/rules/PowerState.h"
#include "engine/routines/Routine.h"

class LevelRun;

/// A power on its way to the board, for whoever shows it.
struct PowerShot {
    /// The row that fires, which may be a fallback of the wrestler's own.
    const PowerData* row = nullptr;
    /// The cells that it will work on, in order. There may be none.
    std::vector<CellIndex> targets;
    /// The middles of its areas or crosses; empty for any other shape.
    std::vector<CellIndex> centers;
    /// It gives moves, so its trail goes to the move counter.
    bool aimsAtMoveCounter = false;
    /// The gems at its targets shake when its trails arrive.
    bool shakesTargets = false;
    /// The wrestler winds up, then the trails fly, and then the board changes. Both are on the board's clock.
    float windUpSeconds = 0;
    float flightSeconds = 0;
};

/// The wrestler's power during a level: gems of its colour charge it, and the player fires it at no cost in moves.
class WrestlerPower {
public:
    /// The meter listens to its events.
    PowerState state;
    /// How often the power was fired, and how often it became full.
    int powerUseCount = 0;
    int powerChargedCount = 0;

    /// Raised when the targets are chosen and the charge is spent.
    Event<const PowerShot&> fired;
    /// Raised when the power has done its work, just before the pieces fall.
    Event<> finished;
    /// Raised for the gems of a win streak, which come the same way but without the wrestler.
    Event<const PowerShot&> winStreakFired;

    WrestlerPower(LevelRun& run, const PowerData* powerData);

    /// It is the player's turn, the power is charged, has something to work on and has not fired in this turn.
    bool CanUse() const;
    /// Fires the power; false when `CanUse` is not so.
    bool CheckForPowerUsage();
    /// Lets the power fire once more in this turn, as every booster does.
    void AllowAnotherUse() { lastPowerUseTurn = -1; }

private:
    static Routine UsePower(WrestlerPower* power);

    LevelRun& run;
    /// It owns the connection to the state's event.
    Object listener;
    int lastPowerUseTurn = -1;
};
