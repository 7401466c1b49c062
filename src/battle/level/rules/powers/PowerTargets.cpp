/*
 * Chooses the cells for powers that convert, gather, scramble, trigger or otherwise change pieces,
 * and supplies helpers that find potions and the cells below a piece. The rules narrow the board
 * to a set of candidates and let the chooser draw from it or add it whole. Counts are totals for
 * the shot, so a rule that draws several times either raises its count or lets later draws fill
 * the gap. The rule for extra moves picks no cells and only sets a flag.
 */
#include "battle/level/rules/powers/PowerTargets.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/PZGameBlockObstaclePotion.h"
#include "battle/level/rules/WrestlerPower.h"
#include "battle/level/rules/powers/DWPowerScripts.h"
#include "battle/level/rules/powers/PowerParams.h"
#include "battle/level/rules/powers/TargetChooser.h"

using namespace PowerParams;

namespace {

// Covers the ranks 0 to 3 that GetGroupRank gives. A targeted power would not draw gems of a
// higher rank.
constexpr int groupRankCount = 4;

/// A targeted power takes the gems of small groups first, and so leaves the large ones for the player.
void DrawGemsToConvert(TargetChooser& chooser, CellSet gems, int count) {
    if (chooser.aiming != Aiming::Targeted) return chooser.DrawAtRandom(gems, count);
    for (int rank = 0; rank < groupRankCount; ++rank) {
        // The total is the same in each pass, so with a count of 5 and 3 gems of rank 0, the pass
        // for rank 1 adds at most 2.
        chooser.DrawAtRandom(gems.Where([&](CellIndex cell) { return chooser.GetGroupRank(cell) == rank; }), count);
    }
}

}  // namespace

CellSet PowerTargets::FindRegularPotions(const PZGameBoard& board) {
    return board.GetNonGems().Where([&](CellIndex cell) {
        // A cast of a null pointer gives null, so a cell without a block drops out just like one
        // with another piece.
        const auto* potion = dynamic_cast<const PZGameBlockObstaclePotion*>(board.GetBlock(cell));
        return potion && !potion->IsLovePotion();
    });
}

CellSet PowerTargets::GetCellsUnder(const PZGameBoard& board, CellSet pieces) {
    CellSet under;
    // Any cell of a piece leads to the same result, so a large piece given by all its cells only
    // repeats work.
    for (const CellIndex home : pieces) {
        const CellSet own = board.GetBlock(home)->GetCells();
        // The shape moves down one row at a time until no part of it is on the board. After its
        // first move a 2x2 piece still covers two of its own cells, which `- own` removes.
        for (CellSet below = own; !below.IsEmpty(); below = below.MovedDown() & board.GetCells()) under |= below - own;
    }
    return under;
}

void PowerTargets::GetConvertGemsTargets(TargetChooser& chooser) {
    // Charge gems stay among the candidates here, unlike in the two rules below.
    DrawGemsToConvert(chooser, chooser.looseGems, DWPowerScripts::GetNumberOfDrops(chooser.row.Param1));
}

void PowerTargets::GetConvertToColorClearTargets(TargetChooser& chooser) {
    DrawGemsToConvert(chooser, chooser.looseGems - chooser.chargeGems, ReadCount(chooser.row.Param1));
}

void PowerTargets::GetDropTargetGridCells(TargetChooser& chooser) {
    const CellSet gems = chooser.looseGems - chooser.chargeGems;
    // Each colour clear takes another colour, while there are any left.
    CellSet unclearedGems = gems;
    // The number of targets wanted so far, which assumes that the shot starts without any. For
    // "Power_ClearLine:2,Power_ClearColor" it goes from 1 to 3.
    int count = 0;
    for (const Conversion& conversion : ReadConversions(chooser.row.Param1)) {
        const bool clearsColor = std::ranges::count(conversion.kinds, std::optional<GemType>()) > 0;
        for (int drop = 0; drop < conversion.count; ++drop) {
            ++count;
            if (clearsColor) chooser.DrawAtRandom(unclearedGems, count);
            // This does nothing when the draw above has found a gem. Otherwise a gem of a colour
            // already taken has to do.
            chooser.DrawAtRandom(gems, count);
            if (chooser.GetTargetCount() < count) return;
            const PZGameBlock& gem = *chooser.board.GetBlock(chooser.shot.targets.back());
            if (clearsColor) unclearedGems -= chooser.board.GetCellsOf(gem.GetGemType());
        }
    }
}

void PowerTargets::GetGemsNextToTargets(TargetChooser& chooser) {
    const DWGameBoard& board = chooser.board;
    const unsigned mask = GetFlags(ReadGemType(chooser.row.Param2));
    // Comparing flags instead of types lets the type in Param2 match each type that shares a bit
    // with it.
    const CellSet sources = board.GetOccupiedCells().Where(
        [&](CellIndex cell) { return (GetFlags(board.GetBlock(cell)->GetGemType()) & mask) != 0; });
    const CellSet beside = sources.GetNeighbors() & board.GetColoredGems();
    // Without any such neighbour the draw falls back to all coloured gems. A Param1 without a
    // number after a colon gives a count of 0, and so no targets.
    chooser.DrawAtRandom(beside.IsEmpty() ? board.GetColoredGems() : beside,
                         ReadCountAfterColon(chooser.row.Param1, 0));
}

void PowerTargets::GetGatherGemsTargets(TargetChooser& chooser) {
    CellSet most;
    for (const GemType color : gemColors) {
        const CellSet gems = chooser.board.GetCellsOf(color) & chooser.looseGems;
        // Of two colours that are as frequent, the one whose last gem comes first wins.
        if (std::pair(gems.GetCount(), -gems.GetLast()) > std::pair(most.GetCount(), -most.GetLast())) most = gems;
    }
    chooser.Add(most);
}

void PowerTargets::GetScrambleTargets(TargetChooser& chooser) {
    chooser.Add(chooser.board.GetShuffleableCells());
}

void PowerTargets::GetTriggerPowerGemsTargets(TargetChooser& chooser) {
    const int count = ReadCount(chooser.row.Param1);
    chooser.DrawAtRandom(chooser.board.GetPowerGems() & chooser.hittableBlocks, count < 0 ? cellIndexCount : count);
}

void PowerTargets::GetSpawnTargets(TargetChooser& chooser) {
    chooser.Add(chooser.FindPieces({.gemType = ReadGemType(chooser.row.Param1)}));
}

void PowerTargets::GetScoreObjectiveTargets(TargetChooser& chooser) {
    chooser.shot.shakesTargets = true;
    chooser.DrawAtRandom(chooser.FindPieces({GemType::Obstacle, chooser.row.RequiredObstacleType}),
                         ReadCount(chooser.row.Param1));
}

void PowerTargets::GetTurnPotionsIntoLovePotionsTargets(TargetChooser& chooser) {
    chooser.DrawAtRandom(FindRegularPotions(chooser.board), ReadCount(chooser.row.Param1));
}

void PowerTargets::GetGenerateBubblesTargets(TargetChooser& chooser) {
    chooser.DrawAtRandom(chooser.board.GetCellsForBubbles(), ReadCount(chooser.row.Param1));
}

void PowerTargets::GetAddMovesTargets(TargetChooser& chooser) {
    chooser.shot.aimsAtMoveCounter = true;
}
