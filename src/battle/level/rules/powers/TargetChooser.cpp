/*
 * Holds the board as sets of cells for one use of a power and carries out the drawing of targets.
 * The constructor works out the sets and group ranks once, and the target rules then read them,
 * order shapes or draw cells, with the results collected in the shared shot. Aiming decides the
 * manner: targeted powers sort by worth and may go for a goal, while the others take what chance
 * gives.
 */
#include "battle/level/rules/powers/TargetChooser.h"

#include <algorithm>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/PowerGems.h"
#include "battle/level/rules/WrestlerPower.h"
#include "battle/level/rules/tables/PowerData.h"

namespace {

// Exceeds the worth of 99 gems of the best rank, which is 9.9e9, so the chosen goal shape comes
// before others of that size. The steps between ranks have the same reach: 99 gems of rank 1 are
// worth 99000099, still less than one of rank 0.
constexpr double OBJECTIVE_PRIORITY = 1e10;
/// By the rank of its group: one gem is worth more than any number of the next rank, so big groups are left whole.
constexpr std::array<double, 4> gemPriorities = {100000000, 1000001, 10001, 101};

// What a match of that size would create decides the rank; red is merely an example colour.
int GetRankOfGroup(int size) {
    const GemType born = PowerGems::GetBornGemType(GemType::Red, size);
    if (IsColorClearGem(born)) return 3;
    if (born == GemType::Power_ClearArea) return 2;
    return born == GemType::None ? 0 : 1;
}

}  // namespace

TargetChooser::TargetChooser(PZGame& game, PowerShot& shot, Aiming aiming, GemType chargeColor, float objectiveRate)
    : game(game), board(game.GetBoard()), row(*shot.row), shot(shot), aiming(aiming), objectiveRate(objectiveRate) {
    hittableBlocks = board.GetDestroyableBlocks(DestroyType::Ability);
    hittableTiles = board.GetTiledCells().Where(
        [&](CellIndex cell) { return board.GetGridCell(cell)->WillBeDestroyedByAbility(); });
    // The objectives are picked from the two hittable sets, which therefore have to be filled
    // first.
    objectives = hittableTiles.Where([&](CellIndex cell) { return board.IsAnObjective(*board.GetTile(cell), true); }) |
                 hittableBlocks.Where([&](CellIndex cell) { return board.IsAnObjective(*board.GetBlock(cell), true); });
    looseGems = board.GetColoredGems() - board.GetShieldedCells();
    if (IsColoredGem(chargeColor)) chargeGems = board.GetCellsOf(chargeColor);

    // In other modes each rank stays 0, as it does for cells that are in no possible move.
    if (game.GetGameMode() != GameMode::Tap1ToMatch2) return;
    for (const PossibleMove& move : game.GetPossibleMoves()) {
        const int rank = GetRankOfGroup(move.cells.GetCount());
        for (const CellIndex cell : move.cells) groupRanks[cell] = rank;
    }
}

CellSet TargetChooser::FindPieces(const PowerTarget& kind) const {
    return board.GetOccupiedCells().Where(
        [&](CellIndex cell) { return board.GetBlock(cell)->MatchesType(kind.gemType, kind.obstacleType); });
}

CellSet TargetChooser::GetSparedCells() const {
    if (aiming != Aiming::IgnoreObjectives) return {};
    // Pieces that Param2 names may be hit even though they are objectives.
    return objectives - FindPieces(GetGemTypeOrObstacleType(row.Param2));
}

double TargetChooser::GetPriority(CellSet cells) const {
    const CellSet gems = cells & hittableBlocks & board.GetColoredGems();
    double sum = ((cells & (hittableBlocks | hittableTiles)) - gems).GetCount();
    // Other hittable cells count 1 each: a gem of rank 0 and two hittable crates make 100000002.
    for (const CellIndex cell : gems) sum += gemPriorities[groupRanks[cell]];
    return sum;
}

bool TargetChooser::RollForObjectiveTargeting() {
    return aiming == Aiming::Targeted && board.random.RollPercent(objectiveRate);
}

void TargetChooser::Order(std::vector<Shape>& shapes, bool wantsObjective) {
    // Shuffling before a stable sort keeps shapes of equal worth in random order.
    board.random.Shuffle(shapes);
    if (aiming != Aiming::Targeted) return;
    for (Shape& shape : shapes) {
        shape.priority = GetPriority(shape.cells);
        // Only the first shape in shuffled order with an objective outside its centre gets the
        // bonus. The rest are sorted by worth alone.
        if (!wantsObjective || !objectives.Overlaps(shape.cells - CellSet::Of(shape.center))) continue;
        shape.priority += OBJECTIVE_PRIORITY;
        wantsObjective = false;
    }
    std::ranges::stable_sort(shapes, std::greater(), &Shape::priority);
}

void TargetChooser::DrawFromTiers(std::span<const CellSet> tiers, int count) {
    CellSet taken;
    if (count > 0 && RollForObjectiveTargeting()) {
        const auto tier = std::ranges::find_if(tiers, [&](CellSet cells) { return cells.Overlaps(objectives); });
        // `taken` stays empty when no tier holds an objective. Otherwise it keeps the loop below
        // from adding the cell again.
        if (tier != tiers.end()) taken = CellSet::Of(board.random.PickCell(*tier & objectives));
        Add(taken);
    }
    for (const CellSet tier : tiers) {
        if (GetTargetCount() >= count) return;
        std::vector<Shape> cells;
        for (const CellIndex cell : tier - taken) cells.push_back({CellSet::Of(cell)});
        Order(cells, false);
        // The check above leaves a positive difference, which the conversion to `size_t` needs.
        // With 3 targets and a count of 5, at most two cells remain.
        cells.resize(std::min<size_t>(cells.size(), count - GetTargetCount()));
        for (const Shape& cell : cells) Add(cell.cells);
    }
}

void TargetChooser::DrawAtRandom(CellSet cells, int count) {
    // Earlier targets are removed first, so repeated calls with overlapping sets add no cell
    // twice.
    for (const CellIndex target : shot.targets) cells -= CellSet::Of(target);
    while (GetTargetCount() < count && !cells.IsEmpty()) {
        cells -= CellSet::Of(shot.targets.emplace_back(board.random.PickCell(cells)));
    }
}

void TargetChooser::Add(CellSet cells) {
    // Cells already in the shot are not looked for, so a caller that must avoid repeats has to
    // remove them beforehand.
    for (const CellIndex cell : cells) shot.targets.push_back(cell);
}

int TargetChooser::GetTargetCount() const {
    return static_cast<int>(shot.targets.size());
}
