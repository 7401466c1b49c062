/*
 * Cuts health bars into whole notches and turns random gems in play into loot.
 */
#include "battle/fight/rules/parts/HealthCountdown.h"

#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/rules/core/PZGameBoard.h"

int HealthCountdown::GetNotchesPerHealthBar(int percentage) {
    // The remainder is dropped: 30 gives 3 notches. Anything below 1 gives 0, which also avoids
    // dividing by zero.
    return percentage < 1 ? 0 : 100 / percentage;
}

CellIndex HealthCountdown::ChooseLootGem(PZGameBoard& board) {
    const CellSet gems = board.GetHomeCells() - board.GetNonGems() - board.GetCellsOf(GemType::Loot);
    return board.random.PickCell(gems.Where([&](CellIndex cell) { return board.GetBlock(cell)->IsInPlay(); }));
}

void HealthCountdown::MakeLootGem(PZGameBoard& board, CellIndex cell) {
    if (PZGameBlock* gem = board.GetBlock(cell)) gem->ChangeGemType(GemType::Loot);
}
