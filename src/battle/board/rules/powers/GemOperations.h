#pragma once

#include <functional>
#include <span>

#include "battle/board/rules/core/CellSet.h"
#include "battle/board/tables/GemModifierData.h"
#include "engine/base/Completion.h"
#include "engine/routines/Routine.h"

class PZGame;

/// What abilities do to gems: `GemOperations(game, done).DestroyRandomGems(5)`. Each operation works through its gems
/// one by one and tells `done` when all that this set off is over and the pieces have fallen, also when it found
/// nothing to do. The turn goes on. A negative count stands for all, `None` for any colour or modifier.
class GemOperations {
public:
    /// A modifier to be put on gems.
    struct Mark {
        int ownerPlayerIndex = -1;
        GemModifier modifier = GemModifier::None;
        BoxedValue param1;
        BoxedValue param2;
    };

    explicit GemOperations(PZGame& game, Completion done = {}) : game(game), done(std::move(done)) {}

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

    void ModifyGems(CellSet cells, const Mark& mark);
    /// Among the gems that have no modifier yet; `newGemType` recolours them too.
    void ModifyRandomGems(int count, const Mark& mark, GemType replacedGemType = GemType::None,
                          GemType newGemType = GemType::None);
    void ModifyRandomGems(int count, const Mark& mark, GemModifier replacedModifier);
    void ModifyGemsInRows(int startingRow, int rowCount, const Mark& mark);
    void ModifyGemsInColumns(int startingColumn, int columnCount, const Mark& mark);
    void ModifyAllGemsOfColor(GemType gemType, const Mark& mark);
    void ModifyAllGemsByModifier(GemModifier modifier, const Mark& mark) { ModifyRandomGems(-1, mark, modifier); }
    /// Makes the other player's modified gems that player's own.
    void StealRandomGems(int ownerPlayerIndex, int count, GemType gemType, GemModifier modifier);

    /// The strength of a multiplier stays at 2 or more, that of any other modifier at 1 or more.
    void AddToGemCounter(int playerIndex, GemModifier modifier, int count);
    /// `Owner` is the player whose turn it is.
    void AddToCountdownGems(AffectedPlayer whose, int count);
    void ProcessCountdownSubmissionGems();

    void ShuffleArea(CellSet area);
    void RandomizeBlocks();

private:
    using Action = std::function<void(CellIndex)>;

    CellSet GetGems(GemType gemType) const;
    CellSet PickRandom(CellSet cells, int count) const;
    void AddToCounters(CellSet cells, int count);
    void Apply(CellSet cells, Action action);
    void ApplyOnce(std::function<void()> action);
    static Routine Run(PZGame* game, CellSet cells, Action action);

    PZGame& game;
    Completion done;
};
