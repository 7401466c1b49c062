#include "battle/fight/rules/abilities/computer/CellChoice.h"

#include "battle/board/rules/core/PZGameBoard.h"
#include "battle/fight/rules/abilities/ScriptCall.h"

namespace {

/// Of the cells that make the same row, column or area, the first.
CellSet KeepFirstCells(CellSet cells, const CellSelection& selection) {
    return cells.Where([&](CellIndex cell) { return selection.GetReach(cell).GetFirst() == cell; });
}

}  // namespace

CellIndex CellChoice::Pick(const CellSelection& selection) {
    const CellSet open = selection.pickable - selection.GetCells();
    switch (plan.effect.kind) {
    case GemEffect::Kind::Destroy: return PickToDestroy(KeepFirstCells(open, selection), selection);
    case GemEffect::Kind::Recolor: return PickToRecolor(KeepFirstCells(open, selection), selection);
    case GemEffect::Kind::Shuffle: return PickToShuffle(KeepFirstCells(open, selection), selection);
    case GemEffect::Kind::Modify: return PickToModify(open);
    default: return PickAny(open);
    }
}

CellIndex CellChoice::PickAny(CellSet cells) const {
    return call.GetBoard().random.PickCell(cells);
}

// It clears its own marks only when nothing else is left.
CellIndex CellChoice::PickToDestroy(CellSet open, const CellSelection& selection) const {
    const PZGameBoard& board = call.GetBoard();
    const CellSet own =
        board.GetModifiedGems(GemModifier::None) - board.GetModifiedGems(GemModifier::None, 1 - call.GetOwnerIndex());
    const bool areAllMarked = board.GetModifiedGems(GemModifier::None).Contains(selection.pickable);
    if (areAllMarked && !own.Contains(open)) open -= own;
    return PickBest(open, [&](CellIndex cell) { return trial.GetMatchPriority(selection.GetReach(cell)); });
}

// What it has picked already counts as recoloured, so that its picks grow into one group.
CellIndex CellChoice::PickToRecolor(CellSet open, const CellSelection& selection) const {
    TrialBoard recolored = trial;
    recolored.Recolor(selection.GetCells(), plan.effect.color);
    const CellScores scores = recolored.ScoreRecoloring(
        selection.pickable - call.GetBoard().GetCellsOf(plan.effect.color), plan.effect.color);
    return PickBest(open, [&](CellIndex cell) { return scores.Sum(selection.GetReach(cell)); });
}

// An area is shuffled where one colour would deal the most. Lines are left to chance.
CellIndex CellChoice::PickToShuffle(CellSet open, const CellSelection& selection) const {
    if (selection.GetShape() != CellSelection::Shape::Area) return PickAny(open);
    return PickBest(open, [&](CellIndex cell) {
        const CellSet area = selection.GetReach(cell);
        int most = 0;
        for (const GemType color : gemColors)
            most = std::max(most, trial.GetDamage(area & call.GetBoard().GetCellsOf(color)));
        return most;
    });
}
