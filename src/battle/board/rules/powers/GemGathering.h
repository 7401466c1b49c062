#pragma once

#include <vector>

#include "battle/board/rules/core/CellSet.h"

class PZGame;

/// The board's side of the power that gathers the gems of one colour into one region.
namespace GemGathering {

/// The cells that a gem can be gathered into: empty, or with a loose coloured gem.
CellSet GetValidCells(const PZGame& game);
/// The region of such cells around `start`, depth first and towards the middle of the board first.
std::vector<CellIndex> GetConnectedGridCellsForGatherGems(const PZGame& game, CellIndex start);
/// Sends the gems of `collected` to the first cells of `targets` and, when those run out, of `extras`; what lay
/// there goes to the cells that they left. The pieces glide, and nothing falls until they have arrived.
void CollectBlocks(PZGame& game, CellSet collected, std::vector<CellIndex> targets, std::vector<CellIndex> extras = {});

}  // namespace GemGathering
