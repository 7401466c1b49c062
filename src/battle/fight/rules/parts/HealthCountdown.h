#pragma once

#include "battle/board/rules/core/CellSet.h"

class PZGameBoard;

/// The rules of a closing phase after a win, in which the winner's health counts down notch by notch while gems turn
/// into loot. The game's present tuning gives it no notches, so no fight enters it.
namespace HealthCountdown {

/// The notches into which a health bar is cut when each stands for that percentage of it.
int GetNotchesPerHealthBar(int percentage);
/// A random cell whose gem can become the next loot gem; `noCell` for none.
CellIndex ChooseLootGem(PZGameBoard& board);
/// The loot has arrived at the cell.
void MakeLootGem(PZGameBoard& board, CellIndex cell);

}  // namespace HealthCountdown
