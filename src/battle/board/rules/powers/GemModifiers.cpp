/*
 * Works out what a gem's modifier yields, which cells it clears and how its counter runs down. For
 * a clear, SetOff takes the shape from GetReach, cuts it to the board, records the change and
 * starts Spread, which deals the blows over time. A gem's counter serves as strength in GetYield
 * and as turns left in the countdown methods.
 */
#include "battle/board/rules/powers/GemModifiers.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/tables/GemModifierData.h"

using enum GemModifier;

namespace {

CellSet GetDiagonals(CellIndex cell) {
    CellSet cells;
    // The steps run through both signs, so the diagonals extend to all four sides. Step 0 is the
    // gem's own cell, which GetReach takes out.
    for (int step = 1 - maxGridSize; step < maxGridSize; ++step) {
        cells |= CellSet::Of(OffsetCell(cell, step, step)) | CellSet::Of(OffsetCell(cell, step, -step));
    }
    return cells;
}

/// The power gem whose effect this modifier's clear looks like.
PowerEffectType GetLikeness(GemModifier modifier) {
    switch (modifier) {
    case Directional_Horizontal: return PowerEffectType::ClearHorizontal;
    case Directional_Vertical: return PowerEffectType::ClearVertical;
    case Directional_Cross: return PowerEffectType::ClearCross;
    default: return PowerEffectType::ClearArea3x3;
    }
}

/// Hits `cells` ring by ring from `center` outwards.
Routine Spread(PZGame* game, CellIndex center, CellSet cells, GemMatch* match, float stepTime) {
    const BoardToken token = game->TakeToken();
    CellSet used;
    for (CellSet reached = CellSet::Of(center); !cells.IsEmpty(); cells -= reached) {
        co_await Seconds(stepTime);
        // The reached area grows by one ring each step, and what it covers leaves `cells` before
        // the next. A row clear from column 2 hits columns 1 and 3 first, then 0 and 4.
        reached = reached.GetSurroundings() & game->GetBoard().GetCells();
        for (const CellIndex cell : (cells & reached)) {
            game->DestroyBlockDirectional(cell, {DestroyType::LineOrAreaClear, match}, &used);
        }
    }
}

}  // namespace

bool GemMark::PutOn(PZGameBlock& block) const {
    return block.SetGemModifier(modifier, param1, param2, ownerPlayerIndex, move);
}

GemYield GemModifiers::GetYield(GemModifier modifier, int strength) {
    switch (modifier) {
    // Yields that are not named keep their defaults: a silenced gem still deals its damage once,
    // while a multiplier of 3 gives 3 of damage and 3 of charge.
    case Multiplier: return {.damage = strength, .charge = strength};
    case Silenced: return {.charge = 0};
    case Injured: return {.damage = 0};
    case Heal: return {.damage = 0, .healing = strength};
    case HealthSteal: return {.stolenHealth = strength};
    default: return {};
    }
}

GemYield GemModifiers::GetYield(const PZGameBlock& block, int playerIndex) {
    return GetYield(block.GetGemModifier(playerIndex), block.counter);
}

CellSet GemModifiers::GetReach(GemModifier modifier, CellIndex cell) {
    const CellSet own = CellSet::Of(cell);
    switch (modifier) {
    case Directional_Horizontal: return GetRowCells(GetRow(cell)) - own;
    case Directional_Vertical: return GetColumnCells(GetColumn(cell)) - own;
    case Directional_Cross: return (GetRowCells(GetRow(cell)) | GetColumnCells(GetColumn(cell))) - own;
    case Directional_X: return GetDiagonals(cell) - own;
    case Blast: return own.GetSurroundings() - own;
    default: return {};
    }
}

CellSet GemModifiers::GetReceivers(const PZGameBoard& board, GemModifier modifier) {
    CellSet receivers;
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        const CellSet alike = board.GetCellsOf(GetGemTypeOfSlot(slot));
        // The first gem of a colour answers for all gems of that colour.
        if (!alike.IsEmpty() && board.GetBlock(alike.GetFirst())->CanReceiveGemModifier(modifier)) receivers |= alike;
    }
    return receivers;
}

bool GemModifiers::AbsorbHit(PZGameBlock& block, const Hit& hit) {
    // The gem on which a power gem is born has to make room for it.
    if (hit.type != DestroyType::ColorMatch || block.respawnGemType != GemType::None) return false;
    if (block.GetGemModifier(block.GetBoard().currentPlayerIndex) != Reinforced) return false;
    // The gem stays but loses its modifier, so the next match finds nothing to absorb it.
    block.CancelDestruction();
    block.SetGemModifier(None);
    block.GetBoard().Record(BoardChange::Kind::Shaken, block);
    return true;
}

void GemModifiers::SetOff(const PZGameBlock& block, const Hit& hit) {
    PZGame& game = block.GetGame();
    const GemModifier modifier = block.GetGemModifier(game.GetBoard().currentPlayerIndex);
    const CellSet reach = GetReach(modifier, block.GetCell()) & game.GetBoard().GetCells();
    if (hit.silent || reach.IsEmpty()) return;

    BoardChange& change = game.GetBoard().Record(BoardChange::Kind::PowerFired, block);
    change.effect = GetLikeness(modifier);
    change.stepTime = modifier == Blast ? game.GetTimes().areaStep : game.GetTimes().lineStep;
    game.StartRoutine(Spread(&game, block.GetCell(), reach, hit.match, change.stepTime));
}

void GemModifiers::ChangeRandomColorGems(PZGameBoard& board) {
    for (const CellIndex cell : board.GetModifiedGems(RandomColor)) {
        PZGameBlock& gem = *board.GetBlock(cell);
        // The model is drawn from cells, not from a list of colours, so a colour on 6 cells is in
        // the draw more often than one on 2. When no model is found, the gem keeps its colour.
        const CellIndex model = board.random.PickCell(board.GetColoredGems() - board.GetCellsOf(gem.GetGemType()));
        if (model != noCell) gem.ChangeGemType(board.GetBlock(model)->GetGemType());
    }
}

CellSet GemModifiers::CountDown(PZGameBoard& board, int playerIndex) {
    const CellSet locked = board.GetModifiedGems(Immobile, playerIndex);
    CellSet runOut;
    for (const CellIndex cell : (locked | board.GetModifiedGems(Countdown, playerIndex))) {
        PZGameBlock& gem = *board.GetBlock(cell);
        // A counter of 3 goes to 2, then to 1, and runs out on the third call. A countdown that
        // has run out keeps its modifier here, since the caller gets its cell.
        if (gem.counter > 1) {
            --gem.counter;
            gem.ShowChange();
        } else if (locked.Contains(cell)) {
            gem.SetGemModifier(None);
        } else {
            runOut |= CellSet::Of(cell);
        }
    }
    return runOut;
}

void GemModifiers::ReplaceSubmissionMark(PZGameBlock& gem, GemMark replacement) {
    // The gem must still have its old modifier here, as the move is read from it. Another
    // submission mark counts as no replacement, and a mark that the gem refuses also leaves it
    // with none.
    replacement.move = gem.GetModifier()->move;
    if (replacement.modifier == Submission || !replacement.PutOn(gem)) gem.SetGemModifier(None);
}

void GemModifiers::CountDownSubmissionGems(PZGameBoard& board, const GemMark& replacement) {
    for (const CellIndex cell : board.GetModifiedGems(Submission)) {
        PZGameBlock& gem = *board.GetBlock(cell);
        // Only marks whose second parameter is a boxed true count down; the others stay as they
        // are.
        if (gem.GetModifier()->param2 != BoxedValue(true)) continue;
        if (gem.counter > 1) {
            --gem.counter;
            gem.ShowChange();
        } else {
            ReplaceSubmissionMark(gem, replacement);
        }
    }
}
