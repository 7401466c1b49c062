/*
 * Chooses the cells that damaging powers hit and appends them to the chooser's shot. The rules for
 * areas, crosses and lines build the candidate shapes, let the chooser order them, and take shapes
 * from the front until the count in Param1 is used up. The rules for single cells sort candidates
 * into tiers or draw from one set after another, where the count is the total for the shot and not
 * for each draw. Later sets therefore only fill what earlier ones left open, and the order of the
 * draws is the order of preference.
 */
#include "battle/level/rules/powers/PowerTargets.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/level/rules/WrestlerPower.h"
#include "battle/level/rules/powers/PowerParams.h"
#include "battle/level/rules/powers/TargetChooser.h"
#include "core/util/Wildcard.h"

using namespace PowerParams;

namespace {

using Shape = TargetChooser::Shape;

/// A negative count of shapes has no limit.
int ReadShapeCount(const PowerData& row) {
    const int count = ReadCount(row.Param1);
    // The result is never negative, which the conversion to `size_t` in TakeLines relies on.
    return count < 0 ? cellIndexCount : count;
}

void TakeLines(TargetChooser& chooser, CellSet (*getLine)(int)) {
    std::vector<Shape> lines;
    for (int line = 0; line < maxGridSize; ++line) {
        // A line without a hittable block is left out, so that it cannot use up one of the count.
        if (getLine(line).Overlaps(chooser.hittableBlocks)) lines.push_back({getLine(line)});
    }
    chooser.Order(lines);
    lines.resize(std::min<size_t>(lines.size(), ReadShapeCount(chooser.row)));
    // Spared cells are taken out only after the lines are chosen, so a chosen line can add few
    // cells or none.
    const CellSet takeable = chooser.hittableBlocks - chooser.GetSparedCells();
    for (const Shape& line : lines) chooser.Add(line.cells & takeable);
}

/// The cells from which a cross of that size stays off the first row and column. A board that is too small for that
/// takes it in its middle, so that the charge is not spent on nothing.
CellSet FindCrossCenters(const PZGameBoard& board, int size) {
    const LevelBoardDef& level = board.GetLevel();
    // The arms reach `size - 1` cells from the centre. On a board 9 wide, a cross of size 3 gets
    // centres in columns 3 to 6, so its arms stay within columns 1 to 8. A board 5 wide leaves 5 -
    // 6 + 1 = 0 columns, and the fallback below applies.
    const CellSet centers =
        CellSet::OfArea(size, size, level.gridWidth - 2 * size + 1, level.gridHeight - 2 * size + 1) & board.GetCells();
    return centers.IsEmpty() ? CellSet::Of(CellAt(level.gridWidth / 2, (level.topRow + level.gridHeight) / 2))
                             : centers;
}

// The four diagonal cells at this distance, which together with the other distances form an X. A
// cross of size 3 uses distances 1 and 2, so it has up to 9 cells with its centre.
CellSet GetCrossArms(CellIndex center, int distance) {
    CellSet ends;
    for (const int rows : {-distance, distance}) {
        for (const int columns : {-distance, distance}) ends |= CellSet::Of(OffsetCell(center, columns, rows));
    }
    return ends;
}

/// The preferred cells come first, and the gems that charge the power last: the player wants to match those.
void DrawPreferring(TargetChooser& chooser, CellSet candidates, CellSet preferred) {
    const CellSet charging = candidates & chooser.chargeGems;
    // The tiers must not share cells, because DrawFromTiers would take a shared cell twice. A
    // preferred gem that also charges the power therefore belongs to the last tier alone.
    const CellSet first = (candidates & preferred) - charging;
    const CellSet tiers[] = {first, candidates - first - charging, charging};
    chooser.DrawFromTiers(tiers, ReadCount(chooser.row.Param1));
}

/// Keeps one cell of each piece, and one of all cells without a piece.
CellSet KeepOnePerPiece(const PZGameBoard& board, CellSet cells) {
    CellSet kept;
    while (!cells.IsEmpty()) {
        const PZGameBlock* block = board.GetBlock(cells.GetFirst());
        kept |= CellSet::Of(cells.GetFirst());
        // Each round removes at least the first cell, so the loop ends. A 2x2 piece with all its
        // cells in the set leaves one of them, and the cells without a piece go together in one
        // round.
        cells -= block ? block->GetCells() : cells - board.GetOccupiedCells();
    }
    return kept;
}

/// The cells where a hit helps with a goal obstacle of this kind, which covers `cells`.
CellSet FindWeakSpots(const TargetChooser& chooser, ObstacleType kind, CellSet cells) {
    using enum ObstacleType;
    switch (kind) {
    case Crate:
    case Balloon:
    case LightBulb:
    case Pinata:
    case Pinata_Large:
    case CanToss:
    case Oyster:
    case HoneyJar: return cells;
    case RubberDuck:
    case RubberDuck_Large:
    // For these pieces a hit on themselves does not count as help. What counts is clearing the
    // coloured gems, crates and jelly below them.
    case Fish: {
        const PZGameBoard& board = chooser.board;
        const CellSet inTheWay = board.GetColoredGems() | board.GetCellsOf(Crate) | board.GetCellsOf(Jelly);
        return PowerTargets::GetCellsUnder(board, cells) & inTheWay;
    }
    default: return {};
    }
}

/// What the goals that are not completed ask for.
struct GoalCells {
    CellSet all;
    CellSet worthHitting;
    bool wantsBubbles = false;
};

GoalCells FindGoalCells(const TargetChooser& chooser) {
    const DWGameBoard& board = chooser.board;
    const CellSet noObstacles = board.GetOccupiedCells().Where(
        [&](CellIndex cell) { return board.GetBlock(cell)->GetGemType() != GemType::Obstacle; });
    GoalCells found;
    for (int index = 0; index < std::ssize(board.GetGoals()); ++index) {
        if (board.IsGoalCompleted(index)) continue;
        const GoalInfo& goal = board.GetGoals()[index];
        CellSet cells;
        if (goal.goalType == GoalType::ClearPieces) cells = chooser.FindPieces({goal.gemType, goal.obstacleType});
        if (goal.goalType == GoalType::ClearTiles) {
            cells = board.FindTiles(goal.tileName) & noObstacles;
            found.wantsBubbles |= WildcardMatch(PowerTargets::bubbleTileName, goal.tileName);
        }
        found.all |= cells;
        // Gems and tiles of a goal are worth a hit themselves, while obstacles pass through
        // FindWeakSpots. An obstacle without weak spots ends up in `all` but not in
        // `worthHitting`, so the caller can leave it alone.
        found.worthHitting |= (cells & noObstacles) | FindWeakSpots(chooser, goal.obstacleType, cells - noObstacles);
    }
    return found;
}

CellSet FindIsolatedGems(const PZGameBoard& board) {
    CellSet isolated;
    // A gem with a neighbour of its own colour lies among the neighbours of that colour's cells,
    // so the subtraction leaves just the gems without one.
    for (const GemType color : gemColors) isolated |= board.GetCellsOf(color) - board.GetCellsOf(color).GetNeighbors();
    return isolated;
}

}  // namespace

void PowerTargets::GetDamageAreaTargets(TargetChooser& chooser) {
    const CellSet all = chooser.board.GetCells();
    const LevelBoardDef& level = chooser.game.GetLevel();
    const Size wanted = ReadSize(chooser.row.Param3);
    // The height is cut to the rows from `topRow` down, so that a size larger than the level can
    // still be placed.
    const Size size{std::min(wanted.columns, level.gridWidth), std::min(wanted.rows, level.gridHeight - level.topRow)};
    std::vector<Shape> areas;
    for (const CellIndex cell : all) {
        // The bottom right corner has to be a board cell too, which keeps areas from reaching over
        // the edge.
        if (!all.Contains(OffsetCell(cell, size.columns - 1, size.rows - 1))) continue;
        areas.push_back({CellSet::OfArea(GetColumn(cell), GetRow(cell), size.columns, size.rows)});
    }
    chooser.Order(areas);

    const CellSet takeable = (chooser.hittableBlocks | chooser.hittableTiles) - chooser.GetSparedCells();
    CellSet covered;
    int left = ReadShapeCount(chooser.row);
    for (const Shape& area : areas) {
        // An area that overlaps one already taken is skipped without using up the count. The areas
        // taken are thus disjoint, and no cell is added twice.
        if (area.cells.Overlaps(covered)) continue;
        if (left-- == 0) return;
        covered |= area.cells;
        // Half the size is rounded down: for 3x2 the centre lies one column to the right of the
        // first cell and one row below it.
        chooser.shot.centers.push_back(OffsetCell(*area.cells.begin(), size.columns / 2, size.rows / 2));
        chooser.Add(area.cells & takeable);
    }
}

void PowerTargets::GetDamageXTargets(TargetChooser& chooser) {
    const int size = std::min(ReadCount(chooser.row.Param3), maxGridSize);
    std::vector<Shape> crosses;
    for (const CellIndex center : FindCrossCenters(chooser.board, size)) {
        // The reference is valid only until the next `emplace_back`, so the arms are added within
        // the same pass.
        Shape& cross = crosses.emplace_back(Shape{CellSet::Of(center), center});
        for (int distance = 1; distance < size; ++distance) cross.cells |= GetCrossArms(center, distance);
    }
    chooser.Order(crosses);

    const CellSet takeable = chooser.hittableTiles | (chooser.hittableBlocks - chooser.GetSparedCells());
    int left = ReadShapeCount(chooser.row);
    for (const Shape& cross : crosses) {
        if (left == 0) return;
        const int before = chooser.GetTargetCount();
        // The centre may be a bare tile, whereas the arms below need a piece on their cells.
        if (takeable.Contains(cross.center)) {
            chooser.shot.targets.push_back(cross.center);
            chooser.shot.centers.push_back(cross.center);
        }
        for (int distance = 1; distance < size; ++distance) {
            chooser.Add(GetCrossArms(cross.center, distance) & takeable & chooser.board.GetOccupiedCells());
        }
        // A cross that added nothing leaves the count as it is, so the next one gets its turn.
        if (chooser.GetTargetCount() > before) --left;
    }
}

void PowerTargets::GetDamageRowsTargets(TargetChooser& chooser) {
    TakeLines(chooser, GetRowCells);
}

void PowerTargets::GetDamageColumnsTargets(TargetChooser& chooser) {
    TakeLines(chooser, GetColumnCells);
}

void PowerTargets::GetDamageRandomGemsTargets(TargetChooser& chooser) {
    const DWGameBoard& board = chooser.board;
    // Destroyable tiles without a piece are candidates in their own right, and they join the
    // preferred cells below.
    const CellSet bareTiles = board.GetDestroyableTiles(DestroyType::Ability) - board.GetOccupiedCells();
    const PowerTarget filter = GetGemTypeOrObstacleType(chooser.row.Param3);
    // A targeted power prefers every occupied cell alike, because the chooser then sorts them by
    // worth. Other powers prefer coloured gems, and a filter in Param3 that names a piece replaces
    // either choice.
    CellSet preferred = chooser.aiming == Aiming::Targeted ? board.GetOccupiedCells() : board.GetColoredGems();
    if (filter.gemType != GemType::None) preferred = chooser.FindPieces(filter);
    DrawPreferring(chooser, chooser.hittableBlocks | bareTiles, preferred | bareTiles);
}

void PowerTargets::GetDamageRandomGemsUnderTargetTargets(TargetChooser& chooser) {
    CellSet pieces;
    for (const std::string& kind : SplitTrimmed(chooser.row.Param3, ',')) {
        pieces |= chooser.FindPieces(GetGemTypeOrObstacleType(kind));
    }
    const CellSet under = GetCellsUnder(chooser.board, pieces) & chooser.hittableBlocks;
    DrawPreferring(chooser, under, chooser.board.GetColoredGems());
}

void PowerTargets::GetRandomGemsFromLinesTargets(TargetChooser& chooser) {
    DWGameBoard& board = chooser.board;
    const LevelBoardDef& level = board.GetLevel();
    const Band band = ReadBand(chooser.row.Param1);
    const int lineCount = band.isHorizontal ? level.gridHeight - level.topRow : level.gridWidth;
    const int width = std::min(band.lineCount, lineCount);
    // The band fits in `lineCount - width + 1` places: a band of 2 on 9 lines has 8 places to
    // start, 0 to 7.
    const int first = board.random.GetRandomIndex(lineCount - width + 1);
    // The area spans `maxGridSize` along the lines, and the intersection with the hittable blocks
    // trims it.
    const CellSet lines = band.isHorizontal ? CellSet::OfArea(0, level.topRow + first, maxGridSize, width)
                                            : CellSet::OfArea(first, 0, width, maxGridSize);
    const CellSet candidates[] = {(lines & chooser.hittableBlocks).Where([&](CellIndex cell) {
        const GemType gemType = board.GetBlock(cell)->GetGemType();
        return IsColoredGem(gemType) || gemType == GemType::Obstacle;
    })};
    chooser.DrawFromTiers(candidates, ReadCount(chooser.row.Param2));
}

void PowerTargets::GetDamageObjectivesTargets(TargetChooser& chooser) {
    const DWGameBoard& board = chooser.board;
    const int count = ReadCount(chooser.row.Param1);
    if (const PowerTarget filter = GetGemTypeOrObstacleType(chooser.row.Param3); filter.gemType != GemType::None) {
        // With a filter there is no fallback: too few matching objectives mean fewer targets.
        return chooser.DrawAtRandom(KeepOnePerPiece(board, chooser.objectives & chooser.FindPieces(filter)), count);
    }
    const CellSet obstacles = chooser.hittableBlocks.Where(
        [&](CellIndex cell) { return board.GetBlock(cell)->GetGemType() == GemType::Obstacle; });
    // Each draw tops the shot up to `count` in total, so once it is full the later ones do
    // nothing. Offering one cell per piece spreads the hits over different pieces first.
    chooser.DrawAtRandom(KeepOnePerPiece(board, chooser.objectives), count);
    chooser.DrawAtRandom(KeepOnePerPiece(board, obstacles - chooser.objectives), count);
    chooser.DrawAtRandom(board.GetColoredGems() & chooser.hittableBlocks, count);
    // The other cells of large pieces come last.
    chooser.DrawAtRandom(chooser.objectives | obstacles, count);
}

void PowerTargets::GetPrioritizedGemsTargets(TargetChooser& chooser) {
    const DWGameBoard& board = chooser.board;
    const int count = ReadCount(chooser.row.Param1);
    const GoalCells goals = FindGoalCells(chooser);
    chooser.DrawAtRandom(goals.worthHitting, count);
    if (goals.wantsBubbles) {
        // Fish are drawn only as far as further bubbles may spawn. With a count of 5, 2 targets so
        // far and 1 bubble left, this draw stops at 3 targets and the next ones fill the rest.
        const int bubblesLeft = chooser.game.GetSpawnLimits().GetProhibitedTileSpawnsRemainingCap(bubbleTileName);
        chooser.DrawAtRandom(board.GetCellsOf(ObstacleType::Fish),
                             std::min(count, chooser.GetTargetCount() + bubblesLeft));
    }
    chooser.DrawAtRandom(FindIsolatedGems(board), count);
    const auto isBreakable = [&](CellIndex cell) {
        return !board.GetBlock(cell)->GetTemplate().incrementDestroyedTallyForInvincibleBlock;
    };
    // Subtracting `goals.all` keeps goal pieces that a hit would not help out of this last resort
    // as well. `isBreakable` dereferences the block, so it may only be given occupied cells.
    chooser.DrawAtRandom((board.GetOccupiedCells() - goals.all).Where(isBreakable), count);
}
