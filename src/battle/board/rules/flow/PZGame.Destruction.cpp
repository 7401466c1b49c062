/*
 * Carries out hits on pieces and what follows from them. A match is first announced through
 * OnDestroyMatch, then its gems are hit one by one, by DestroyGemMatch after a tap and by the
 * routine DestroyExistingMatches for lines that lie on the board. A hit on a piece goes through
 * DestroyBlock, where a modifier or a power gem may take it over. OnBlockDestroyed then takes the
 * piece off the board, counts it, and for a colour match passes the hit on to the neighbours.
 */
#include <algorithm>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/board/rules/powers/PowerClears.h"
#include "battle/board/rules/powers/PowerGems.h"

namespace {

struct Neighbor {
    int offset;
    DestroyType hitType;
};

constexpr std::array<Neighbor, 8> neighbors = {{
    {-rowStride, DestroyType::AdjacentMatch_Orthogonal},
    {rowStride, DestroyType::AdjacentMatch_Orthogonal},
    {-1, DestroyType::AdjacentMatch_Orthogonal},
    {1, DestroyType::AdjacentMatch_Orthogonal},
    {-rowStride - 1, DestroyType::AdjacentMatch_Diagonal},
    {rowStride - 1, DestroyType::AdjacentMatch_Diagonal},
    {-rowStride + 1, DestroyType::AdjacentMatch_Diagonal},
    {rowStride + 1, DestroyType::AdjacentMatch_Diagonal},
}};

/// Hits the gem that stood at that place of the match, wherever it is now.
void DestroyMatchedGem(PZGame& game, GemMatch& match, size_t index) {
    const GemMatch::GemInfo& gem = match.GetGems()[index];
    PZGameBlock* block = game.GetBoard().GetBlock(gem.cell);
    // The hits are spread over time, so the gem may have moved or gone since the match was found.
    // Its serial finds it again; if it is gone, nothing is hit in its place.
    if (!block || block->GetSerial() != gem.serial) block = game.GetBoard().FindBlock(gem.serial);
    if (!block) return;
    const DestroyType type = IsPowerGem(gem.gemType) ? DestroyType::PowerGem : DestroyType::ColorMatch;
    game.DestroyBlock(*block, {type, &match, gem.gemType});
}

}  // namespace

// Hands out matches from a pool that BeginTurn frees for reuse. They are held by pointer, so
// references to them survive when the vector grows. A caller that does not need the newest one
// gives it back by lowering usedMatchCount.
GemMatch& PZGame::NewMatch() {
    if (usedMatchCount == matches.size()) matches.push_back(std::make_unique<GemMatch>());
    GemMatch& match = *matches[usedMatchCount++];
    match.Clear();
    return match;
}

void PZGame::OnDestroyMatch(GemMatch& match, CellSet allMatched) {
    match.isCombo = true;
    match.cascadeLevel = cascadeCount;
    match.swappedGridCells = swappedGridCells;
    matchList.push_back(&match);
    blastTallies.AddBlastedCountInfo(match.origMatchCount);

    const GemType gemType = match.GetGemType();
    const CellIndex tapped = match.GetTappedGridCell();
    BoardChange& change = board.Record(BoardChange::Kind::Matched,
                                       match.GetCells().Contains(tapped) ? tapped : match.GetCells().GetFirst());
    // `change` points into a vector, so it is filled in before GiveBirth or the power setup can
    // record more.
    change.value = match.origMatchCount;
    change.look.gemType = gemType;
    if (IsPowerGem(gemType)) return PowerGems::SetupPowerEffectTypes(*this, match);
    PowerGems::GiveBirth(*this, match, allMatched);
}

void PZGame::DestroyGemMatch(GemMatch& match) {
    if (IsPowerGem(match.GetGemType())) return StartRoutine(PowerGems::Merge(this, &match));

    // Nearest to the finger first; at equal distance in the order of the match.
    std::array<int, cellIndexCount> order;
    const int count = match.origMatchCount;
    for (int i = 0; i < count; ++i) {
        order[i] = GetDistanceSquared(match.GetGems()[i].cell, match.GetTappedGridCell()) * cellIndexCount + i;
    }
    std::sort(order.begin(), order.begin() + count);
    for (int i = 0; i < count; ++i) DestroyMatchedGem(*this, match, order[i] % cellIndexCount);
}

Routine PZGame::DestroyExistingMatches(PZGame* game) {
    const BoardToken token = game->TakeToken();
    const MatchFinder finder = game->GetMatchFinder();
    const CellSet allMatched = finder.FindMatchedCells();
    // This routine's matches are the slots from `first` to `end`. BeginTurn does not free slots
    // while routines run, so the indices stay good across the waits.
    const size_t first = game->usedMatchCount;
    CellSet found;
    int longest = 0;
    for (const CellIndex cell : allMatched) {
        if (found.Contains(cell)) continue;
        GemMatch& match = game->NewMatch();
        // The slot goes back to the pool when no match starts here. Its cells are empty then, so
        // the lines below add nothing.
        if (!finder.FindMatch(cell, match)) --game->usedMatchCount;
        found |= match.GetCells();
        longest = std::max(longest, match.origMatchCount);
    }
    const size_t end = game->usedMatchCount;
    // All gems are marked before any match is announced, so DestroyBlockDirectional passes over
    // them and they are left to their own match.
    for (const CellIndex cell : found) game->board.GetBlock(cell)->isBeingDestroyed = true;
    for (size_t i = first; i < end; ++i) game->OnDestroyMatch(*game->matches[i], found);

    // All matches go at the same pace, one gem each per step. With matches of 3 and 5 gems, the
    // first three steps hit both and the last two only the longer one.
    for (int index = 0; index < longest; ++index) {
        co_await Seconds(game->GetTimes().matchStagger);
        for (size_t i = first; i < end; ++i) {
            if (index < game->matches[i]->origMatchCount) DestroyMatchedGem(*game, *game->matches[i], index);
        }
    }
    // While the timeline is held, UpdatePuzzleState does nothing, so the pieces above do not drop
    // yet.
    game->timeline.HoldFor(game->GetTimes().matchDelay);
}

void PZGame::DestroyBottomDestroyedBlocks() {
    // The revision tells afterwards whether any hit changed the board.
    const unsigned revision = board.GetRevision();
    for (const CellIndex cell : dropper.GetBottomDestroyedBlocks()) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block) continue;
        // Each piece gets a match of its own with a count of one, so it is tallied like a blast of
        // a single piece.
        GemMatch& match = NewMatch();
        match.Add(cell, block);
        match.origMatchCount = 1;
        match.isCombo = true;
        matchList.push_back(&match);
        blastTallies.AddBlastedCountInfo(1);
        DestroyBlock(*block, {DestroyType::ReachedBottom, &match});
    }
    // A piece that survives must not keep the turn from ending.
    if (board.GetRevision() == revision) return EnterNextState();
    // Something has gone, so the board drops once more and the bottom is checked again.
    puzzleState = PuzzleState::DestroyBlocks;
}

void PZGame::DestroyBlock(PZGameBlock& block, const Hit& hit) {
    if (!block.IsOnBoard()) return;
    // The order decides who gets the hit: first the modifier, then the power gem's own clear, and
    // the piece itself only if neither took it.
    if (block.GetModifier() && GemModifiers::AbsorbHit(block, hit)) return;
    if (IsPowerGem(block.GetGemType()) && PowerClears::TakeOver(*this, *DWGameBlock::From(&block), hit)) return;
    // A matched gem was marked before its hit, so one that survives has its destruction called
    // off.
    if (!block.DestroyBlock(hit) && block.GetTemplate().blockType == BlockType::Gem) block.CancelDestruction();
}

void PZGame::DestroyGridCell(CellIndex cell, const Hit& hit) {
    // A tile that takes the hit shields the piece on it.
    if (Tile* tile = board.GetTile(cell); tile && tile->TakeHit(hit)) return;
    if (PZGameBlock* block = board.GetBlock(cell)) DestroyBlock(*block, hit);
}

// Hits one cell in the sweep of a power. False means that nothing was hit: the cell is off the
// board, its piece is already going, or the sweep has hit that piece before. An empty cell on the
// board still counts as hit.
bool PZGame::DestroyBlockDirectional(CellIndex cell, const Hit& hit, CellSet* usedGridCells) {
    if (!board.GetCells().Contains(cell)) return false;
    const PZGameBlock* block = board.GetBlock(cell);
    if (block && block->isBeingDestroyed) return false;
    if (block && block->GetTemplate().oneHitPerPowerGem) {
        if (usedGridCells && usedGridCells->Contains(cell)) return false;
        // All cells of a large piece are noted at once, so the sweep hits it once however many of
        // them it crosses, and the hit goes to the piece's own cell.
        if (usedGridCells) *usedGridCells |= block->GetCells();
        cell = block->GetCell();
    }
    if (usedGridCells) *usedGridCells |= CellSet::Of(cell);
    // Added before the hit, while the piece is still in place.
    if (hit.match) hit.match->Add(cell, block);
    DestroyGridCell(cell, hit);
    return true;
}

void PZGame::OnBlockDestroyed(PZGameBlock& block, const Hit& hit) {
    const bool isMatched = hit.type == DestroyType::ColorMatch && hit.match;
    // Kept as an index because the calls below may record more changes and move the vector; the
    // points are filled in at the end.
    const size_t entry = board.record.size();
    BoardChange& change = board.Record(BoardChange::Kind::Destroyed, block);
    change.cause = hit.type;
    if (isMatched) change.to = hit.match->birthCell;
    timeline.HoldFor(GetTimes().pop);

    block.isBeingDestroyed = true;
    blastTallies.OnDestroyBlock(block, hit.silent);
    // The piece is off the board from here on, but its object has to stay readable: the tiles, the
    // goals, its modifier and the neighbours still use it.
    board.Retire(block);
    for (const CellIndex cell : block.GetCells() & board.GetTiledCells()) {
        if (Tile* tile = board.GetTile(cell)) tile->OnBlockDestroyed(block, hit);
    }
    const int points = CountAsDestroyed(block, hit);
    board.record[entry].value = points;

    // Before the neighbours are hit: one of them may want the empty cell.
    if (block.respawnGemType != GemType::None && !board.GetBlock(block.GetCell())) {
        const PZGameBlock* spawned = board.SpawnBlock(block.respawnGemType, block.GetCell());
        if (spawned) lastSpawnedBlock = spawned->GetSerial();
    }
    if (block.GetModifier()) GemModifiers::SetOff(block, hit);
    // Only colour matches reach the neighbours; a piece that a power destroys does not hit those
    // beside it.
    if (isMatched) ProcessAdjacentMatches(block.GetCell(), hit);
}

int PZGame::CountAsDestroyed(const PZGameBlock& block, const Hit& hit) {
    // A piece that is told may take others away, so each cell is looked up when its turn comes.
    for (const CellIndex cell : board.GetNonGems()) {
        if (PZGameBlock* other = board.GetBlock(cell)) other->OnAnyBlockDestroyed(block, hit);
    }
    for (const CellIndex cell : board.GetTiledCells()) {
        if (Tile* tile = board.GetTile(cell)) tile->OnAnyBlockDestroyed(block, hit);
    }
    return board.OnBlockDestroyed(block, hit);
}

void PZGame::ProcessAdjacentMatches(CellIndex cell, const Hit& hit) {
    const CellSet gems = board.GetHomeCells() - board.GetNonGems();
    // Cells that are occupied but are not the home of a gem, which takes in the further cells of
    // large pieces, and cells with tiles. Neighbours beyond the edge are never among them, so no
    // range check is needed.
    const CellSet targets = (board.GetOccupiedCells() - gems) | board.GetTiledCells();
    if (targets.IsEmpty()) return;
    for (const auto [offset, hitType] : neighbors) {
        const CellIndex neighbor = cell + offset;
        if (!targets.Contains(neighbor)) continue;
        const Hit adjacent{hitType, hit.match, hit.matchGemType, hit.silent};
        if (Tile* tile = board.GetTile(neighbor); tile && tile->TakeHit(adjacent)) continue;

        PZGameBlock* block = board.GetBlock(neighbor);
        // Several gems of a match may touch the same obstacle, which normally loses only one step
        // of its counter to them.
        if (!block || (!block->GetTemplate().allowMultiHit && hit.match->hitNeighbors.Contains(neighbor))) continue;
        const int counter = block->counter;
        block->DestroyBlock(adjacent);
        // Only a hit that changed the counter is noted. A piece that ignores the diagonal hit of
        // one gem can still take the orthogonal hit of the next.
        if (block->counter != counter) hit.match->hitNeighbors |= CellSet::Of(neighbor);
    }
}
