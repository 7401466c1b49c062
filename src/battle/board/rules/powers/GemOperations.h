#pragma once

#include <functional>
#include <vector>

#include "battle/board/rules/powers/GemModifiers.h"
#include "engine/base/Completion.h"
#include "engine/routines/Routine.h"

class PZGame;

/// What abilities do to gems: `GemOperations(game, done).DestroyGems(cells)`. Each operation works through its gems
/// one by one and tells `done` when all that this set off is over and the pieces have fallen, also when it found
/// nothing to do. The turn goes on.
class GemOperations {
public:
    explicit GemOperations(PZGame& game, Completion done = {}) : game(game), done(std::move(done)) {}

    /// So many of these cells, or all. A tutorial may have said which.
    static CellSet PickRandom(PZGame& game, CellSet cells, int count);

    /// They enter the turn's match list as one match that is no combo.
    void DestroyGems(CellSet cells);
    void SwapColors(CellSet cells, GemType toGemType);
    /// `newGemType` recolours them first.
    void ModifyGems(CellSet cells, const GemMark& mark, GemType newGemType = GemType::None);
    /// Makes their modifiers this player's own.
    void StealGems(CellSet cells, int ownerPlayerIndex);
    /// The strength of a multiplier stays at 2 or more, that of any other modifier at 1 or more.
    void AddToGemCounters(CellSet cells, int count);

    /// Each is shuffled by itself, all at the same time.
    void ShuffleAreas(std::vector<CellSet> areas);
    /// Each row or column trades its pieces with the next of the list. A pair of cells is left alone unless both
    /// hold a piece that could be swapped by hand.
    void SwapLines(std::vector<CellSet> lines);
    void RandomizeBlocks();

private:
    using Action = std::function<void(CellIndex)>;

    void Apply(CellSet cells, Action action);
    void ApplyOnce(std::function<void()> action);
    static Routine Run(PZGame* game, CellSet cells, Action action);

    PZGame& game;
    Completion done;
};
