#pragma once

#include <vector>

#include "battle/board/rules/battle/DWGameBlock.h"
#include "engine/routines/Routine.h"

/// What power gems do when they go off. Each clear is a routine that holds a token; a power gem that it hits goes
/// off in turn.
namespace PowerClears {

/// Sets off a power gem that is hit; its clear destroys it in good time. False when it is to be destroyed like a
/// plain gem.
bool TakeOver(PZGame& game, DWGameBlock& gem, const Hit& hit);

/// A power-up's sweep from `start` to the right or down, as `effect` says.
Routine SweepLine(PZGame* game, CellIndex start, PowerEffectType effect);
/// Sets off those of `gems` that are power gems, one after the other; the board falls between them.
Routine SetOffInTurn(PZGame* game, std::vector<PZGameBlock*> gems, GemMatch* match);
/// A move that was left over flies in from outside the board and makes `gemType` of the gem in `cell`.
Routine PlayBonusTrail(PZGame* game, CellIndex cell, GemType gemType, GemMatch* match);

}  // namespace PowerClears
