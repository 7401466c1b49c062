#include "battle/board/rules/flow/BoardShuffler.h"

#include <algorithm>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/PowerGems.h"

namespace {

using Moves = std::vector<PZGameBoard::Move>;

Moves Permute(PZGameBoard& board, CellSet cells) {
    std::vector<PZGameBlock*> blocks;
    for (const CellIndex cell : cells) blocks.push_back(board.GetBlock(cell));
    board.random.Shuffle(blocks);
    Moves moves;
    for (const CellIndex cell : cells) moves.push_back({blocks[moves.size()], cell});
    return moves;
}

/// Sends a gem of that colour to `cell`, but not the one that goes to `taken`.
void Plant(Moves& moves, GemType color, CellIndex cell, CellIndex taken) {
    const auto gem = std::ranges::find_if(
        moves, [&](const PZGameBoard::Move& move) { return move.block->GetGemType() == color && move.to != taken; });
    std::swap(gem->block, std::ranges::find(moves, cell, &PZGameBoard::Move::to)->block);
}

std::vector<GemType> FindPairColors(const PZGameBoard& board, CellSet gems) {
    std::vector<GemType> colors;
    for (const GemType color : gemColors) {
        if ((board.GetCellsOf(color) & gems).GetCount() >= 2) colors.push_back(color);
    }
    return colors;
}

/// The cells that have another of `gems` to their right or below them.
CellSet FindPairStarts(CellSet gems) {
    return gems & (gems.MovedLeft() | gems.MovedUp());
}

}  // namespace

bool BoardShuffler::Shuffle(PZGame& game, CellSet area) {
    PZGameBoard& board = game.GetBoard();
    const CellSet all = board.GetShuffleableCells();
    if (FindPairColors(board, all).empty() || FindPairStarts(all).IsEmpty()) return false;

    const CellSet gems = all & area;
    const std::vector<GemType> colors = FindPairColors(board, gems);
    const CellIndex first = board.random.PickCell(FindPairStarts(gems));
    const GemType color = colors.empty() ? GemType::None : board.random.Pick(colors);
    Moves moves = Permute(board, gems);
    if (color != GemType::None && first != noCell) {
        Plant(moves, color, first, noCell);
        Plant(moves, color, gems.Contains(first + 1) ? first + 1 : first + rowStride, first);
    }
    board.MoveBlocks(moves, BoardChange::Motion::Shuffle, game.GetTimes().shuffle);
    return true;
}

void BoardShuffler::RandomizeBlocks(PZGame& game) {
    PZGameBoard& board = game.GetBoard();
    board.MoveBlocks(Permute(board, board.GetSwappableCells()), BoardChange::Motion::Shuffle, game.GetTimes().shuffle);
}

void BoardShuffler::MakeNoPotentialMatches(PZGame& game) {
    constexpr std::array pattern = {GemType::Red, GemType::Yellow, GemType::Blue};
    for (const CellIndex cell : game.GetBoard().GetInsideCells()) {
        PowerGems::SpawnPowerGem(game, pattern[(GetRow(cell) + GetColumn(cell)) % pattern.size()], cell);
    }
}
