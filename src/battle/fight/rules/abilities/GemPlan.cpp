/*
 * Turns the targets of a plan into sets of cells, and carries out its effect on them. Draw answers
 * for chance and for nobody, while an owner picks through the selection that StartSelection gives.
 * Either way the outcome is a list of picks. Joined, it feeds GetStamps for the show, and as a
 * list it feeds Apply, which starts the work on the board.
 */
#include "battle/fight/rules/abilities/GemPlan.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/GemOperations.h"
#include "battle/board/tables/GemModifierData.h"

GemTargets GemTargets::Lines(Picker picker, const PZGameBoard& board, Shape shape, int count) {
    return {picker, shape, board.GetCells(), count};
}

GemTargets GemTargets::Area(Picker picker, const PZGameBoard& board, int width, int height) {
    // A side of 0 or less gives a count of 0, which makes the targets empty, so nothing is picked.
    const int count = width > 0 && height > 0 ? 1 : 0;
    return {picker, Shape::Area, board.GetCells(), count, std::min(width, maxGridSize), std::min(height, maxGridSize)};
}

CellSelection GemTargets::StartSelection(const PZGameBoard& board) const {
    CellSelection selection(board.GetCells(), shape, count, width, height);
    selection.pickable = candidates;
    return selection;
}

std::vector<CellSet> GemTargets::ListPicks(const PZGameBoard& board) const {
    std::vector<CellSet> picks;
    if (IsEmpty()) return picks;
    picks.reserve(candidates.GetCount());
    const CellSelection selection = StartSelection(board);
    for (const CellIndex cell : candidates) {
        // Cells of one row reach the same set, so the set is kept just for the cell that comes
        // first in it. That cell has to be a candidate itself, or the pick is not listed.
        if (const CellSet reach = selection.GetReach(cell); reach.GetFirst() == cell) picks.push_back(reach);
    }
    return picks;
}

std::vector<CellSet> GemTargets::Draw(PZGame& game) const {
    if (IsEmpty()) return {};
    if (picker == Picker::Nobody) return {candidates};
    if (shape == Shape::Cells) return {GemOperations::PickRandom(game, candidates, count)};
    std::vector<CellSet> picks = ListPicks(game.GetBoard());
    game.GetBoard().random.Shuffle(picks);
    // A count of 10 with 8 picks takes the 8. Without the minimum, resize would append empty sets.
    picks.resize(std::min<size_t>(picks.size(), count));
    return picks;
}

bool GemEffect::IsVisible() const {
    return GemModifierDataManager::IsGemModifierVisible(mark.modifier, mark.ownerPlayerIndex);
}

std::optional<MoveStamps> GemEffect::GetStamps(CellSet cells) const {
    if (cells.IsEmpty() || !IsVisible()) return std::nullopt;
    const bool isShuffle = kind == Kind::Shuffle || kind == Kind::Randomize;
    // The owner and the move stay null here, and MoveRunner::ShowStamps fills them in.
    return MoveStamps{.target = isShuffle ? StampTarget::Shuffle : StampTarget::Cells,
                      .cells = cells,
                      .modifier = mark.modifier,
                      .color = color,
                      .amount = amount};
}

void GemEffect::Apply(PZGame& game, const std::vector<CellSet>& picks) const {
    // Most kinds act on the joined cells. Shuffle and SwapLines need to know where one pick ends
    // and the next begins, so they get the list, and Randomize uses neither.
    const CellSet cells = Join(picks);
    GemOperations gems(game);
    switch (kind) {
    case Kind::Destroy: return gems.DestroyGems(cells);
    case Kind::Modify: return gems.ModifyGems(cells, mark, color);
    case Kind::Recolor: return gems.SwapColors(cells, color);
    case Kind::Shuffle: return gems.ShuffleAreas(picks);
    case Kind::Randomize: return gems.RandomizeBlocks();
    case Kind::SwapLines: return gems.SwapLines(picks);
    case Kind::Steal: return gems.StealGems(cells, mark.ownerPlayerIndex);
    case Kind::Strengthen: return gems.AddToGemCounters(cells, amount);
    }
}
