#pragma once

#include <functional>
#include <span>

#include "battle/board/rules/powers/GemModifiers.h"
#include "engine/base/Completion.h"
#include "engine/routines/Routine.h"

class PZGame;

/// What abilities do to gems: `GemOperations(game, done).DestroyRandomGems(5)`. Each operation works through its gems
/// one by one and tells `done` when all that this set off is over and the pieces have fallen, also when it found
/// nothing to do. The turn goes on. A negative count stands for all, `None` for any colour or modifier.
class GemOperations {
public:
    /// Hears which cells an operation has chosen, and lets it begin when it sees fit.
    using Announcer = std::function<void(CellSet cells, std::function<void()> begin)>;

    explicit GemOperations(PZGame& game, Completion done = {}, Announcer announce = {})
        : game(game), done(std::move(done)), announce(std::move(announce)) {}

    void DestroyGems(CellSet cells);
    void DestroyRandomGems(int count, GemType gemType = GemType::None);
    void DestroyModifiedGems(int count, GemModifier modifier);
    void DestroyGemsInRows(std::span<const int> rows);
    void DestroyGemsInColumns(std::span<const int> columns);
    void DestroyRandomArea(int width, int height);

    void SwapColors(CellSet cells, GemType toGemType);
    void SwapGemColor(GemType fromGemType, GemType toGemType) { SwapRandomGems(-1, toGemType, fromGemType); }
    void SwapRandomGems(int count, GemType toGemType, GemType fromGemType = GemType::None);
    void SwapModifiedGemColor(GemModifier modifier, GemType toGemType, int count);

    /// `newGemType` recolours them too.
    void ModifyGems(CellSet cells, const GemMark& mark, GemType newGemType = GemType::None);
    /// Among the gems that have no modifier yet.
    void ModifyRandomGems(int count, const GemMark& mark, GemType replacedGemType = GemType::None,
                          GemType newGemType = GemType::None);
    void ModifyRandomGems(int count, const GemMark& mark, GemModifier replacedModifier);
    void ModifyGemsInRows(int startingRow, int rowCount, const GemMark& mark);
    void ModifyGemsInColumns(int startingColumn, int columnCount, const GemMark& mark);
    void ModifyAllGemsOfColor(GemType gemType, const GemMark& mark);
    void ModifyAllGemsByModifier(GemModifier modifier, const GemMark& mark) { ModifyRandomGems(-1, mark, modifier); }
    /// Makes the other player's modified gems that player's own.
    void StealGems(CellSet cells, int ownerPlayerIndex);
    void StealRandomGems(int ownerPlayerIndex, int count, GemType gemType, GemModifier modifier);

    /// The strength of a multiplier stays at 2 or more, that of any other modifier at 1 or more.
    void AddToGemCounter(int playerIndex, GemModifier modifier, int count);

    void ShuffleArea(CellSet area) { ShuffleAreas({area}); }
    /// Each is shuffled by itself, all at the same time.
    void ShuffleAreas(std::vector<CellSet> areas);
    /// Each row or column trades its pieces with the next of the list. A pair of cells is left alone unless both
    /// hold a piece that could be swapped by hand.
    void SwapLines(std::vector<CellSet> lines);
    void RandomizeBlocks();

    /// The other player's modified gems, of one colour or with one modifier.
    static CellSet GetStealableGems(const PZGameBoard& board, int thiefIndex, GemType gemType, GemModifier modifier);

private:
    using Action = std::function<void(CellIndex)>;

    CellSet PickRandom(CellSet cells, int count) const;
    void Apply(CellSet cells, Action action) { Start(cells, cells, std::move(action)); }
    void ApplyOnce(CellSet cells, std::function<void()> action);
    void Start(CellSet announced, CellSet steps, Action action);
    static Routine Run(PZGame* game, CellSet cells, Action action);

    PZGame& game;
    Completion done;
    Announcer announce;
};
