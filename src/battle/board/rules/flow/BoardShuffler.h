#pragma once

#include "battle/board/rules/core/CellSet.h"

class PZGame;

/// The ways to move the pieces of a board about. The pieces glide, and nothing falls until they have arrived.
namespace BoardShuffler {

/// Mixes the loose coloured gems of `area`, so that two of one colour lie side by side if it has two. False, with
/// nothing moved, when not even the whole board could make such a pair.
bool Shuffle(PZGame& game, CellSet area);
/// Mixes all loose pieces of one cell among their own cells.
void RandomizeBlocks(PZGame& game);
/// Replaces all gems by red, yellow and blue diagonals, in which no two neighbours match.
void MakeNoPotentialMatches(PZGame& game);

}  // namespace BoardShuffler
