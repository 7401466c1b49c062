/*
 * Keeps the pieces and tiles of a board in step with the cell sets that searches use, and records
 * each visible change for the timeline. A new piece is copied from its template's model, prepared,
 * then put down by `AddBlock`, which counts it and calls `OnPlaced`. Every arrival and departure
 * of a piece passes through `Place` and `Lift`, which flip the same bits in `ToggleSets`, so the
 * two must alternate for a piece. Tile sets are instead recomputed for one cell by
 * `RefreshTileSets`, which must run after a tile is laid or destroyed.
 */
#include "battle/board/rules/core/PZGameBoard.h"

#include "battle/board/rules/flow/PZGame.h"

namespace {

constexpr int turnsPerMultiplierStep = 5;
/// Copying this is three times as fast as the string instruction that zeroes a new one.
constexpr BoardChange blankChange;

void Assign(CellSet& set, CellSet cells, bool isMember) {
    set = isMember ? set | cells : set - cells;
}

}  // namespace

// Cells that the level does not have keep their default type, `Outside_Blocking`, and enter none
// of the sets.
PZGameBoard::PZGameBoard(PZGame& game, const LevelBoardDef& level, BoardTimeline& timeline, uint64_t seed)
    : random(seed), game(game), level(level), timeline(timeline), allCells(level.GetCells()) {
    tallies.spawnedByTemplate.resize(GetContent().GetBlockTemplates().size());
    for (const CellIndex cell : allCells) {
        const GridCellType type = cells[cell].type = level.cells[cell].type;
        Assign(inside, CellSet::Of(cell), type == GridCellType::Inside);
        Assign(passThrough, CellSet::Of(cell), type == GridCellType::Outside_PassThrough);
    }
}

const BoardContent& PZGameBoard::GetContent() const {
    return *level.content;
}

double PZGameBoard::GetTime() const {
    return timeline.GetTime();
}

void PZGameBoard::Build() {
    for (const CellIndex cell : allCells) {
        if (const auto& def = level.cells[cell]; def.tile) BuildTile(*def.tile, cell, def.keys);
    }
    // Blocks come after all tiles, so every tile is already in place when `OnPlaced` runs for a
    // block.
    for (const CellIndex cell : allCells) {
        if (const auto& def = level.cells[cell]; def.block) BuildBlock(*def.block, cell, def.keys);
    }
    // The starting position is not a change, so whatever was recorded while building is dropped.
    record.clear();
}

void PZGameBoard::BuildTile(const TileTemplate& tileTemplate, CellIndex cell, const JsonObject& keys) {
    Tile& tile = AddTile(tileTemplate, cell);
    tile.Deserialize(keys);
    if (!tile.AllowsLargeBlocks()) smallOnly |= tile.GetCells();
}

void PZGameBoard::BuildBlock(const BlockTemplate& blockTemplate, CellIndex cell, const JsonObject& keys) {
    PZGameBlock& block = CreateBlock(blockTemplate);
    // Replaces the current player that `CreateBlock` entered: pieces of the level belong to
    // nobody.
    block.ownerPlayerIndex = -1;
    block.cell = cell;
    // The keys must be read before `AddBlock`, which files and counts the piece by the type and
    // modifier it has by then.
    block.Deserialize(keys);
    AddBlock(block, cell);
}

// Expects a board that holds no pieces yet, because `Place` toggles bits rather than setting them.
// The random state and the record are not taken over.
void PZGameBoard::CopyFrom(const PZGameBoard& original) {
    const auto copyTile = [&](const std::unique_ptr<Tile>& tile) {
        std::unique_ptr<Tile> copy = tile ? tile->tileTemplate->tileClass.copy(*tile) : nullptr;
        if (copy) {
            // Otherwise the copied tile would go on acting on the game it came from.
            copy->game = &game;
            copy->restTime = 0;
        }
        return copy;
    };
    for (const CellIndex cell : original.tiled | original.groups) {
        cells[cell].tile = copyTile(original.cells[cell].tile);
        cells[cell].group = copyTile(original.cells[cell].group);
        RefreshTileSets(cell);
    }
    for (const CellIndex cell : original.homes) {
        PZGameBlock& block = pool.Copy(*original.GetBlock(cell), game);
        // Times belong to the other board's clock; zero means that the piece is at rest here.
        block.landingTime = block.restTime = 0;
        // `Place` rather than `AddBlock`: nothing is newly spawned, so `OnPlaced` stays silent and
        // the tallies are copied whole below.
        Place(block, cell);
    }
    tallies = original.tallies;
    shared = original.shared;
    currentPlayerIndex = original.currentPlayerIndex;
    endedTurnCount = original.endedTurnCount;
    // Continuing the count keeps new serials distinct from those of pieces already on the board.
    lastSerial = original.lastSerial;
    smallOnly = original.smallOnly;
}

PZGameBlock* PZGameBoard::SpawnBlock(const BlockTemplate& blockTemplate, CellIndex cell, CellIndex from) {
    return SpawnBlock(CreateBlock(blockTemplate), cell, from);
}

PZGameBlock* PZGameBoard::SpawnBlock(GemType gemType, CellIndex cell) {
    PZGameBlock* gem = CreateGem(gemType);
    return gem ? SpawnBlock(*gem, cell, noCell) : nullptr;
}

PZGameBlock* PZGameBoard::SpawnBlock(PZGameBlock& block, CellIndex cell, CellIndex from) {
    // The whole shape has to fit, not just its top left cell. A refused piece goes back to the
    // pool, since the caller has no further use for it.
    if (cell == noCell || !GetRoomFor(*block.blockTemplate).Contains(block.blockTemplate->shape.MovedTo(cell))) {
        pool.Retire(block);
        return nullptr;
    }
    for (const CellIndex covered : block.blockTemplate->shape.MovedTo(cell) & occupied) {
        // Removing a large piece empties all its cells at once, so a later cell of this loop may
        // already be null.
        if (PZGameBlock* replaced = GetBlock(covered)) RemoveBlock(*replaced);
    }
    AddBlock(block, cell);
    block.isShown = true;
    BoardChange& change = Record(BoardChange::Kind::Appeared, block, from == noCell ? 0 : game.GetTimes().slide);
    change.from = from;
    change.to = cell;
    // Without `from` the entry ends when it starts, so the piece is at rest at once; a sliding
    // piece rests when its slide ends.
    block.restTime = change.endTime;
    timeline.HoldUntil(change.endTime);
    return &block;
}

PZGameBlock* PZGameBoard::SpawnItem(const BlockTemplate& blockTemplate, int spawnItemIndex, CellIndex cell) {
    PZGameBlock& item = CreateBlock(blockTemplate);
    // Must precede `SpawnBlock`, so that the piece is placed and drawn with its item. Index 3 is
    // passed as the text "3".
    item.ProcessSpawnParams(std::to_string(spawnItemIndex));
    return SpawnBlock(item, cell, noCell);
}

void PZGameBoard::RemoveBlock(PZGameBlock& block) {
    if (!block.isOnBoard) return;
    // Recorded before the piece is retired, while its cell and look can still be read. A piece
    // that was never shown leaves without an entry.
    if (block.isShown) Record(BoardChange::Kind::Removed, block);
    Retire(block);
}

void PZGameBoard::MoveBlocks(std::span<const Move> moves, BoardChange::Motion motion, float seconds) {
    // All pieces are lifted before any is placed. If two traded cells one at a time, the second
    // toggle on a shared cell would clear its bit in `homes` and lose a piece.
    for (const Move& move : moves) Lift(*move.block);
    for (const auto [block, to] : moves) {
        // `Lift` leaves `cell` untouched, so it still names the starting cell here.
        BoardChange& change = Record(BoardChange::Kind::Moved, block->cell, seconds);
        change.piece = block->serial;
        change.to = to;
        change.motion = motion;
        block->landingTime = 0;
        block->restTime = change.endTime;
        Place(*block, to);
    }
    timeline.HoldFor(seconds);
}

void PZGameBoard::SwapBlocks(CellIndex a, CellIndex b, BoardChange::Motion motion, float seconds) {
    std::array<Move, 2> moves{};
    size_t count = 0;
    if (PZGameBlock* block = GetBlock(a)) moves[count++] = {block, b};
    // An empty cell contributes no move, so a piece can trade places with a gap. When both cells
    // are the same, the piece is moved only once.
    if (PZGameBlock* block = GetBlock(b); block && a != b) moves[count++] = {block, a};
    MoveBlocks(std::span(moves).first(count), motion, seconds);
}

Tile& PZGameBoard::LayTile(const TileTemplate& tileTemplate, CellIndex cell, CellIndex from) {
    Tile& tile = AddTile(tileTemplate, cell);
    BoardChange& change = Record(BoardChange::Kind::TileLaid, from, from == noCell ? 0 : game.GetTimes().tileFlight);
    change.to = cell;
    change.look = tile.GetLook();
    tile.restTime = change.endTime;
    return tile;
}

BoardChange& PZGameBoard::Record(BoardChange::Kind kind, CellIndex from, float seconds) {
    BoardChange& change = record.emplace_back(blankChange);
    change.kind = kind;
    change.from = from;
    change.time = change.endTime = timeline.GetTime();
    // An instant entry leaves the board's rest time alone. The reference returned points into a
    // vector, and the next entry may invalidate it.
    if (seconds > 0) {
        change.endTime += BoardTimeline::RoundUp(seconds);
        restTime = std::max(restTime, change.endTime);
    }
    return change;
}

BoardChange& PZGameBoard::Record(BoardChange::Kind kind, const PZGameBlock& block, float seconds) {
    BoardChange& change = Record(kind, block.cell, seconds);
    change.piece = block.serial;
    // The look is taken now, so later changes to the piece do not alter this entry.
    change.look = block.GetLook();
    return change;
}

void PZGameBoard::RecordEffect(const char* name, BoardLook source, CellIndex from, CellIndex to, float seconds) {
    BoardChange& change = Record(BoardChange::Kind::Effect, from, seconds);
    change.to = to;
    change.look = source;
    change.look.pose = name;
}

PZGameBlock& PZGameBoard::CreateBlock(const BlockTemplate& blockTemplate) {
    PZGameBlock& block = pool.Copy(*blockTemplate.model, game);
    block.serial = ++lastSerial;
    block.ownerPlayerIndex = currentPlayerIndex;
    return block;
}

PZGameBlock* PZGameBoard::CreateGem(GemType gemType) {
    const BlockTemplate* blockTemplate = GetContent().FindGemTemplate(gemType);
    if (!blockTemplate) return nullptr;
    PZGameBlock& gem = CreateBlock(*blockTemplate);
    if (blockTemplate->multipliedChance > 0 && random.RollPercent(blockTemplate->multipliedChance)) {
        // Whole division: turns 0 to 4 give 0 steps and 12 turns give 2, so the index is then
        // drawn with a bound of 3 and added to the smallest multiplier, 2.
        const int steps = game.GetHooks().GetPlayerTurnCount(game) / turnsPerMultiplierStep;
        gem.SetGemModifier(GemModifier::Multiplier, 2 + random.GetRandomIndex(steps + 1));
    }
    return &gem;
}

void PZGameBoard::AddBlock(PZGameBlock& block, CellIndex cell) {
    Place(block, cell);
    tallies.spawned.Add(block.gemType, block.GetObstacleType());
    ++tallies.spawnedByTemplate[block.blockTemplate->index];
    block.OnPlaced();
}

void PZGameBoard::Retire(PZGameBlock& block) {
    Lift(block);
    pool.Retire(block);
}

void PZGameBoard::Place(PZGameBlock& block, CellIndex cell) {
    block.cell = cell;
    block.isOnBoard = true;
    ToggleSets(block, &block);
}

void PZGameBoard::Lift(PZGameBlock& block) {
    block.isOnBoard = false;
    ToggleSets(block, nullptr);
}

// Exclusive or makes one routine serve both directions. It relies on the piece having the same
// cell, gem type, modifier and template when lifted as when placed; to change one of them, lift
// first and place again afterwards, or stale bits remain.
void PZGameBoard::ToggleSets(const PZGameBlock& block, PZGameBlock* occupant) {
    ++revision;
    const CellSet home = CellSet::Of(block.cell);
    homes ^= home;
    if (block.modifier) modified ^= home;
    byGemSlot[GetGemSlot(block.gemType)] ^= home;
    if (block.blockTemplate->blockType == BlockType::Gem) {
        occupied ^= home;
        cells[block.cell].block = occupant;
        if (IsColoredGem(block.gemType)) coloredGems ^= home;
        if (IsPowerGem(block.gemType)) powerGems ^= home;
        return;
    }
    nonGems ^= home;
    // Other pieces may be large: `homes` and `nonGems` get their top left cell only, but every
    // covered cell is occupied and points to the piece.
    occupied ^= block.GetCells();
    for (const CellIndex covered : block.GetCells()) cells[covered].block = occupant;
}

Tile& PZGameBoard::AddTile(const TileTemplate& tileTemplate, CellIndex cell) {
    std::unique_ptr<Tile>& tile = tileTemplate.IsLarge() ? cells[cell].group : cells[cell].tile;
    // The tile that was here is deleted by this assignment, so references to it end. A group has
    // its own slot and leaves the cell's tile alone.
    tile = tileTemplate.tileClass.copy(*tileTemplate.model);
    tile->game = &game;
    tile->cell = cell;
    RefreshTileSets(cell);
    return *tile;
}

// Sets each bit outright, so repeating it is harmless. A destroyed tile stays in the cell but
// counts as absent, which clears its bits.
void PZGameBoard::RefreshTileSets(CellIndex cell) {
    ++revision;
    const PZGameGridCell& place = cells[cell];
    const CellSet only = CellSet::Of(cell);
    Assign(tiled, only, place.GetTile());
    Assign(groups, only, place.GetGroup());
    Assign(unmatchable, only, !place.CanBeMatched());
    Assign(immovable, only, !place.AllowsBlockToMove());
    Assign(unspawnable, only, !place.AllowsSpawnBlock());
    Assign(shielded, only, place.Forbids(&TileTemplate::forbidsDestroying));
}
