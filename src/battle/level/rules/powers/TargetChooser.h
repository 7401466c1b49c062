#pragma once

#include <array>
#include <span>
#include <vector>

#include "battle/board/rules/core/CellSet.h"
#include "battle/board/rules/core/GemType.h"

class DWGameBoard;
class PowerData;
class PZGame;
struct PowerShot;
struct PowerTarget;

/// How a power that does damage chooses among the places that it could hit.
enum class Aiming {
    Random,
    /// It prefers plain gems to those that would make a power gem, and often goes for a goal first.
    Targeted,
    /// It chooses at random, and spares what the goals ask for.
    IgnoreObjectives,
};

/// What all target rules work with while they choose the cells for one use of a power: the board as sets of cells,
/// what each cell is worth, and the ways to draw targets.
class TargetChooser {
public:
    /// Cells that are hit together, such as a row or a cross.
    struct Shape {
        CellSet cells;
        /// The middle of a cross, where a goal earns no preference; `noCell` for other shapes.
        CellIndex center = noCell;
        double priority = 0;
    };

    PZGame& game;
    DWGameBoard& board;
    /// The row that fires.
    const PowerData& row;
    PowerShot& shot;
    const Aiming aiming;

    /// The cells whose piece a power may hurt, and those whose tile it wears down.
    CellSet hittableBlocks;
    CellSet hittableTiles;
    /// The cells where a hit serves a goal that is not completed.
    CellSet objectives;
    /// The coloured gems that no tile shields.
    CellSet looseGems;
    /// The gems of the colour that charges the wrestler's own row.
    CellSet chargeGems;

    /// `objectiveRate` is the percent chance that a targeted power goes for a goal.
    TargetChooser(PZGame& game, PowerShot& shot, Aiming aiming, GemType chargeColor, float objectiveRate);

    /// All cells that such pieces cover.
    CellSet FindPieces(const PowerTarget& kind) const;
    /// The objectives that this power leaves alone.
    CellSet GetSparedCells() const;
    /// From 0 for a gem whose group would make no power gem to 3 for one whose group would make a colour clear.
    int GetGroupRank(CellIndex cell) const { return groupRanks[cell]; }

    /// Puts the shapes into the order in which they are taken.
    void Order(std::vector<Shape>& shapes) { Order(shapes, RollForObjectiveTargeting()); }
    /// Takes cells from the first tier, then from the next, until there are `count` targets. A power that goes for a
    /// goal takes one objective before all else.
    void DrawFromTiers(std::span<const CellSet> tiers, int count);
    /// Takes random cells that are no targets yet, until there are `count` targets.
    void DrawAtRandom(CellSet cells, int count);
    /// Takes all of them in board order.
    void Add(CellSet cells);
    int GetTargetCount() const;

private:
    double GetPriority(CellSet cells) const;
    bool RollForObjectiveTargeting();
    void Order(std::vector<Shape>& shapes, bool wantsObjective);

    float objectiveRate;
    std::array<int, cellIndexCount> groupRanks{};
};
