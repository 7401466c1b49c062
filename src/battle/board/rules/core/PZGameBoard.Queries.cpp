/*
 * Answers searches over the board without changing it. Most queries start from a set of cells that
 * the board keeps up to date, such as `homes`, `modified` or `tiled`, and narrow it with set
 * operations or a test on each piece. The choice of starting set matters: `homes` has one cell for
 * each piece, while `occupied` has every cell that a large piece covers.
 */
#include <algorithm>

#include "battle/board/rules/core/PZGameBoard.h"
#include "battle/board/rules/level/BoardContent.h"
#include "core/util/Wildcard.h"

// A large piece also loses the `smallOnly` cells, which `BuildTile` collects from tiles that
// refuse large pieces.
CellSet PZGameBoard::GetRoomFor(const BlockTemplate& blockTemplate) const {
    const CellSet room = blockTemplate.canBePlacedInOutsideCell ? allCells : inside;
    return blockTemplate.IsLarge() ? room - smallOnly : room;
}

CellSet PZGameBoard::GetCellsOf(ObstacleType obstacleType) const {
    return nonGems.Where([&](CellIndex cell) { return GetBlock(cell)->GetObstacleType() == obstacleType; });
}

// Large pieces are looked for among `nonGems` only, since a piece of block type Gem fills just its
// home cell. The sets taken away may overlap without harm.
CellSet PZGameBoard::GetSwappableCells() const {
    const CellSet large = nonGems.Where([&](CellIndex cell) { return GetBlock(cell)->GetTemplate().IsLarge(); });
    return (homes & inside) - large - immovable - shielded - GetImmobileCells();
}

CellSet PZGameBoard::GetImmobileCells() const {
    return modified.Where(
        [&](CellIndex cell) { return GetBlock(cell)->GetGemModifier(currentPlayerIndex) == GemModifier::Immobile; });
}

PZGameBlock* PZGameBoard::FindBlock(BlockSerial serial) const {
    for (const CellIndex cell : homes) {
        if (GetBlock(cell)->GetSerial() == serial) return GetBlock(cell);
    }
    return nullptr;
}

CellSet PZGameBoard::FindBlocks(std::string_view templateName) const {
    return homes.Where([&](CellIndex cell) { return WildcardMatch(GetBlock(cell)->GetTemplate().name, templateName); });
}

// Obstacles all share one gem type, so their kind has to be compared too; with the default `None`,
// only obstacles whose kind is `None` are found. Other types are gathered slot by slot, so one
// that matches three slots returns the union of those three sets.
CellSet PZGameBoard::FindBlocks(GemType gemType, ObstacleType obstacleType, BlockColorMatchType matchType) const {
    if (gemType == GemType::Obstacle) return GetCellsOf(obstacleType) & GetCellsOf(GemType::Obstacle);
    CellSet found;
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        if (DoBlockColorsMatch(GetGemTypeOfSlot(slot), gemType, matchType)) found |= byGemSlot[slot];
    }
    return found;
}

int PZGameBoard::GetBlockCount(CellSet where, bool useMultipliers) const {
    int count = 0;
    // A large piece counts once, and only if `where` contains its top left cell. A negative
    // counter still counts as having hits left.
    for (const CellIndex cell : (where & homes)) {
        const PZGameBlock& block = *GetBlock(cell);
        if (block.counter != 0) count += useMultipliers ? block.GetMultiplier() : 1;
    }
    return count;
}

CellSet PZGameBoard::FindTiles(std::string_view tileName) const {
    return tiled.Where([&](CellIndex cell) { return WildcardMatch(GetTile(cell)->GetTemplate().name, tileName); });
}

// Starting from `modified` guarantees that `GetModifier()` is not null. Pieces already being
// destroyed are left out.
CellSet PZGameBoard::GetModifiedGems(GemModifier modifier, int ownerPlayerIndex) const {
    return modified.Where([&](CellIndex cell) {
        const PZGameBlock& block = *GetBlock(cell);
        if (block.isBeingDestroyed) return false;
        if (ownerPlayerIndex >= 0 && block.GetGemModifierForOwner(ownerPlayerIndex) == GemModifier::None) return false;
        return modifier == GemModifier::None || block.GetModifier()->kind == modifier;
    });
}

int PZGameBoard::GetSpawnCount(std::string_view templateName) const {
    int count = 0;
    for (const BlockTemplate& blockTemplate : GetContent().GetBlockTemplates()) {
        // Nothing is subtracted when a piece is retired, so pieces that have gone still count.
        if (WildcardMatch(blockTemplate.name, templateName)) count += tallies.spawnedByTemplate[blockTemplate.index];
    }
    return count;
}

double PZGameBoard::GetRestTime(CellSet where) const {
    double latest = 0;
    // Uses `occupied`, so a large piece is noticed through any cell it covers. Without pieces the
    // result is 0.
    for (const CellIndex cell : (where & occupied)) latest = std::max(latest, GetBlock(cell)->GetRestTime());
    return latest;
}

bool PZGameBoard::AreAnyBlocksInMotion(CellSet where) const {
    // The board-wide time is compared first, which spares the walk over the cells once everything
    // recorded is over.
    return restTime > GetTime() && GetRestTime(where) > GetTime();
}

CellSet PZGameBoard::GetDestroyableBlocks(DestroyType destroyType) const {
    // Each covered cell is judged with its own tile, so a large piece may appear with only some of
    // its cells.
    return occupied.Where([&](CellIndex cell) { return cells[cell].AllowDestroyBlock({destroyType}); });
}

CellSet PZGameBoard::GetDestroyableTiles(DestroyType destroyType) const {
    return tiled.Where([&](CellIndex cell) { return cells[cell].AllowDestroyGridCell(destroyType); });
}
