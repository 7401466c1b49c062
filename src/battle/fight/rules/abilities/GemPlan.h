#pragma once

#include <optional>

#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/fight/rules/abilities/MoveShows.h"

class PZGame;

/// Which gems a script acts on: so many cells, rows or columns, or one area, and who picks them.
struct GemTargets {
    using Shape = CellSelection::Shape;
    enum class Picker {
        Nobody,  ///< it takes all the candidates
        Chance,
        Owner,
    };

    Picker picker = Picker::Nobody;
    Shape shape = Shape::Cells;
    /// The cells at which a pick may be made.
    CellSet candidates;
    int count = 0;
    int width = 1;
    int height = 1;

    static GemTargets All(CellSet cells) { return {.candidates = cells}; }
    static GemTargets Gems(Picker picker, CellSet cells, int count) { return {picker, Shape::Cells, cells, count}; }
    static GemTargets Lines(Picker picker, const PZGameBoard& board, Shape shape, int count);
    /// An area that is larger than the board is cut to its size.
    static GemTargets Area(Picker picker, const PZGameBoard& board, int width, int height);

    bool IsEmpty() const { return candidates.IsEmpty() || (picker != Picker::Nobody && count < 1); }
    CellSelection StartSelection(const PZGameBoard& board) const;
    /// Every pick that could be made, once each. The first cell of a pick makes it.
    std::vector<CellSet> ListPicks(const PZGameBoard& board) const;
    /// The picks that chance makes, or all candidates as one. Single cells are one pick too.
    std::vector<CellSet> Draw(PZGame& game) const;
};

/// What a script does to its gems.
struct GemEffect {
    enum class Kind {
        Destroy,
        Modify,      ///< they get `mark`, and `color` if it is set
        Recolor,     ///< they get `color`
        Shuffle,     ///< within each pick
        Randomize,   ///< all loose pieces of the board change places
        SwapLines,   ///< each pick with the next
        Steal,       ///< their marks become those of `mark`'s owner
        Strengthen,  ///< their marks, which are like `mark`, grow by `amount`
    };

    Kind kind = Kind::Destroy;
    GemMark mark;
    GemType color = GemType::None;
    int amount = 0;

    static GemEffect Modify(GemMark mark) { return {Kind::Modify, std::move(mark)}; }
    static GemEffect Recolor(GemType color) { return {.kind = Kind::Recolor, .color = color}; }

    /// False when the gems get a mark that the player must not see.
    bool IsVisible() const;
    /// Nothing when there are no cells, or when it is not visible.
    std::optional<MoveStamps> GetStamps(CellSet cells) const;
    /// Begins the work. It is over when the board has settled.
    void Apply(PZGame& game, const std::vector<CellSet>& picks) const;
};

/// A script's work on the board, before anything is picked. The runner carries it out, and the computer scores it and
/// picks its cells from the same plan.
struct GemPlan {
    GemTargets targets;
    GemEffect effect;
};
