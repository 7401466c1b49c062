/*
 * Turns large matches into power gems and decides what several power gems do when they go off
 * together. A match of coloured gems goes through `GiveBirth`, which places the new gem at once or
 * leaves its type on a piece that is still to be destroyed. For a match of power gems,
 * `SetupPowerEffectTypes` puts the joint effect on the one gem that `GetDominantGem` picks;
 * `Merge` picks by the same rule and destroys that gem last. `GetPowerGemTargets` turns such an
 * effect into cells of the board.
 */
#include "battle/board/rules/powers/PowerGems.h"

#include "battle/board/rules/flow/PZGame.h"

namespace {

// Lower bounds, which must stay in rising order: 5 or 6 gems earn a line gem, 7 or 8 an area gem,
// 9 or more a colour clear.
constexpr int lineGemMatchCount = 5;
constexpr int areaGemMatchCount = 7;
constexpr int colorClearMatchCount = 9;

// Plain gems rank 0, so they can't beat the 0 that `GetDominantGem` starts from.
int GetRank(GemType gemType) {
    if (IsColorClearGem(gemType)) return 3;
    if (gemType == GemType::Power_ClearArea) return 2;
    return IsLineGem(gemType) ? 1 : 0;
}

// An empty cell will do as it is. A piece must pass `mayReplace` and have no `respawnGemType`, or
// a gem that `GiveBirth` has promised to that cell would be lost.
template <class Test>
CellIndex ChooseCell(PZGame& game, CellSet candidates, Test mayReplace) {
    PZGameBoard& board = game.GetBoard();
    for (const CellIndex swapped : game.GetSwappedGridCells()) candidates -= CellSet::Of(swapped);
    return board.random.PickCell((candidates & board.GetInsideCells()).Where([&](CellIndex cell) {
        const PZGameBlock* block = board.GetBlock(cell);
        return !block || (mayReplace(block->GetGemType()) && block->respawnGemType == GemType::None);
    }));
}

// The side is 2 * reach + 1, so a reach of 1 gives 3x3 and 3 gives 7x7. Near an edge the area
// starts outside the board, as at column -1 for column 0, so the caller cuts it down to the
// board's cells.
CellSet GetSquare(CellIndex center, int reach) {
    return CellSet::OfArea(GetColumn(center) - reach, GetRow(center) - reach, 2 * reach + 1, 2 * reach + 1);
}

}  // namespace

GemType PowerGems::GetBornGemType(GemType color, int matchCount) {
    if (!IsColoredGem(color) || matchCount < lineGemMatchCount) return GemType::None;
    if (matchCount < areaGemMatchCount) return GemType::Power_ClearLine;
    return matchCount < colorClearMatchCount ? GemType::Power_ClearArea : GetColorClearPowerGemType(color);
}

GemType PowerGems::ChooseLineGem(BoardRandom& random) {
    return random.FlipCoin() ? GemType::Power_ClearVertical : GemType::Power_ClearHorizontal;
}

void PowerGems::GiveBirth(PZGame& game, GemMatch& match, CellSet allMatched) {
    GemType born = GetBornGemType(match.GetGemType(), match.origMatchCount);
    const CellIndex cell = match.GetTappedGridCell();
    if (born == GemType::None || cell == noCell) return;
    // `Power_ClearLine` only stands for either direction and must be settled before it reaches a
    // piece.
    if (born == GemType::Power_ClearLine) born = ChooseLineGem(game.GetBoard().random);

    PZGameBlock* block = game.GetBoard().GetBlock(cell);
    // A piece that is matched or already being destroyed takes the new type along and leaves it
    // behind later; spawning now would put the new gem in the way of that destruction.
    if (block && (block->isBeingDestroyed || allMatched.Contains(cell))) {
        block->respawnGemType = born;
    } else if (!SpawnPowerGem(game, born, cell)) {
        return;
    }
    // Reached only when the gem was placed or promised, so a failed spawn leaves `birthCell` as it
    // was.
    match.birthCell = cell;
}

PZGameBlock* PowerGems::SpawnPowerGem(PZGame& game, GemType gemType, CellIndex cell) {
    PZGameBoard& board = game.GetBoard();
    if (PZGameBlock* block = board.GetBlock(cell)) block->DestroyBlock({.silent = true});
    // The cell is read again because `DestroyBlock` may leave the piece there; then nothing is
    // spawned.
    return board.GetBlock(cell) ? nullptr : board.SpawnBlock(gemType, cell);
}

PZGameBlock* PowerGems::SpawnRainbowGem(PZGame& game, CellIndex cell) {
    PZGameBlock* gem = SpawnPowerGem(game, GemType::Rainbow, cell);
    if (gem) ++game.GetBoard().tallies.rainbowGemCount;
    return gem;
}

CellIndex PowerGems::ChooseRandomGridCellForPowerGem(PZGame& game, CellSet candidates) {
    return ChooseCell(game, candidates, IsPowerGem);
}

CellIndex PowerGems::ChooseRandomGridCellForRainbowGem(PZGame& game, CellSet candidates) {
    return ChooseCell(game, candidates, [](GemType gemType) { return gemType != GemType::Rainbow; });
}

// Of equal ranks the first one leads, except that a tapped colour clear takes over from an earlier
// one. Line, area, area gives the first area gem. The types come from the match, the piece itself
// from the board.
DWGameBlock* PowerGems::GetDominantGem(const PZGame& game, const GemMatch& match) {
    CellIndex dominant = noCell;
    int highest = 0;
    for (const GemMatch::GemInfo& gem : match.GetGems()) {
        const bool isTappedColorClear = IsColorClearGem(gem.gemType) && gem.cell == match.GetTappedGridCell();
        if (GetRank(gem.gemType) <= highest && !isTappedColorClear) continue;
        highest = GetRank(gem.gemType);
        dominant = gem.cell;
    }
    return DWGameBlock::From(game.GetBoard().GetBlock(dominant));
}

DWGameBlock::Combination PowerGems::GetPowerEffectType(const PZGame& game, const GemMatch& match) {
    using enum PowerEffectType;
    int colors = 0;
    int areas = 0;
    int lines = 0;
    PowerEffectType single = None;
    GemType clearedColor = GemType::None;
    for (const GemMatch::GemInfo& gem : match.GetGems()) {
        if (!IsPowerGem(gem.gemType)) continue;
        single = DWGameBlock::GetPowerEffectType(gem.gemType);
        colors += single == ClearColor;
        areas += single == ClearArea3x3;
        lines += IsLineGem(gem.gemType);
        if (single == ClearColor) clearedColor = game.GetBoard().GetContent().GetClearedColor(gem.gemType);
    }
    // With one power gem `single` is its own effect, and with none it is still `None`.
    if (colors + areas + lines <= 1) return {single, clearedColor};
    if (colors >= 2) return {ClearBoard, clearedColor};
    // At least two gems are left here, so without an area gem the partner is a line gem. A colour
    // clear with an area and a line gem counts as the area case.
    if (colors == 1) return {areas > 0 ? ColorIntoAreaClear : ColorIntoLineClear, clearedColor};
    if (areas >= 2) return {ClearArea7x7};
    // Only line gems are left beside at most one area gem: area and line give `ClearCross3x3`, two
    // lines `ClearCross`.
    return {areas == 1 ? ClearCross3x3 : ClearCross};
}

CellSet PowerGems::GetPowerGemTargets(const PZGame& game, DWGameBlock::Combination power, CellIndex cell) {
    const CellSet all = game.GetBoard().GetCells();
    const CellSet column = GetColumnCells(GetColumn(cell));
    const CellSet row = GetRowCells(GetRow(cell));
    switch (power.effect) {
    case PowerEffectType::None: return {};
    case PowerEffectType::ClearVertical: return column & all;
    case PowerEffectType::ClearHorizontal: return row & all;
    case PowerEffectType::ClearCross: return (column | row) & all;
    case PowerEffectType::ClearCross3x3: return (column | row).GetSurroundings() & all;
    case PowerEffectType::ClearArea3x3: return GetSquare(cell, 1) & all;
    case PowerEffectType::ClearArea7x7: return GetSquare(cell, 3) & all;
    case PowerEffectType::ClearBoard: return all;
    // The colour clears, alone or joined with a line or area gem, go by colour over the whole
    // board; `cell` plays no part.
    default: return game.GetBoard().GetCellsOf(power.clearedColor) & game.GetBoard().GetColoredGems();
    }
}

void PowerGems::SetupPowerEffectTypes(PZGame& game, const GemMatch& match) {
    const DWGameBlock::Combination power = GetPowerEffectType(game, match);
    const DWGameBlock* dominant = GetDominantGem(game, match);
    for (const CellIndex cell : match.GetCells()) {
        DWGameBlock* gem = DWGameBlock::From(game.GetBoard().GetBlock(cell));
        // The others get an empty power, so the joint effect is carried once and not once per gem.
        if (gem) gem->SetPower(gem == dominant ? power : DWGameBlock::Combination());
    }
    game.GetBoard().tallies.AddPowerCombo(power.effect);
}

Routine PowerGems::Merge(PZGame* game, GemMatch* match) {
    // Held in the routine's frame, so it lasts through the wait until the last gem is destroyed.
    const BoardToken token = game->TakeToken();
    PZGameBoard& board = game->GetBoard();
    // The match must hold a power gem, as `dominant` is used without a null check. `match` must
    // outlive the wait too, since `hit` points to it.
    DWGameBlock* dominant = GetDominantGem(*game, *match);
    const CellIndex tapped = match->GetTappedGridCell();
    const CellSet cells = match->GetCells();
    const Hit hit{DestroyType::PowerGem, match};

    if (match->origMatchCount > 1) {
        // Only the dominant gem really leaves its cell: the others wear down the tiles that they lay on.
        for (const CellIndex cell : cells - CellSet::Of(tapped)) {
            BoardChange& change = board.Record(BoardChange::Kind::Moved, *board.GetBlock(cell), game->GetTimes().merge);
            change.to = tapped;
            change.motion = BoardChange::Motion::Merge;
        }
        co_await Seconds(game->GetTimes().merge);
        for (const CellIndex cell : cells - CellSet::Of(dominant->GetCell())) {
            // Looked up anew, since a piece may have gone during the wait.
            if (PZGameBlock* gem = board.GetBlock(cell)) game->DestroyBlock(*gem, hit);
        }
        // The tapped cell is still taken when the dominant gem lies there itself or the tapped
        // piece withstood the hit; the gem then goes off where it is. The move takes no time, as
        // the flight has been shown already.
        if (dominant->IsOnBoard() && !board.GetBlock(tapped)) {
            board.SwapBlocks(dominant->GetCell(), tapped, BoardChange::Motion::Merge, 0);
        }
    }
    game->DestroyBlock(*dominant, hit);
}

bool PowerGems::ConvertGem(PZGameBlock& block, GemType gemType, DestroyType destroyType) {
    DWGameBoard& board = block.GetBoard();
    DWGameBlock* const gem = DWGameBlock::From(&block);
    if (!block.IsOnBoard() || !gem) return false;
    // Nothing is destroyed here; the cell is only asked whether it would allow it.
    if (!board.GetGridCell(block.GetCell())->AllowDestroyBlock({destroyType})) return false;
    // Must come before the change, or the new type would be counted in place of the old.
    board.AddBlockTally(block);
    block.ChangeGemType(gemType);
    // A new line gem points the same way for two turns, however long the piece has been there.
    gem->madeAfterTurn = board.endedTurnCount;
    return true;
}
