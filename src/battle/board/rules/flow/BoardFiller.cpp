#include "battle/board/rules/flow/BoardFiller.h"

#include <algorithm>

#include "battle/board/rules/flow/PZGame.h"

namespace {

constexpr int mostClearingPasses = 100;

}  // namespace

BoardFiller::BoardFiller(PZGame& game, PZGameBoard& board) : game(game), board(board) {
    const LevelBoardDef& level = board.GetLevel();
    for (const SpawnerDef& def : level.spawners) spawners.emplace_back(def);
    for (int row = level.topRow - 1; row >= 0; --row) {
        for (int column = 0; column < level.gridWidth; ++column) {
            const CellIndex cell = CellAt(column, row);
            if (level.cells[cell].type == GridCellType::Inside) hiddenCells.push_back(cell);
        }
    }
}

void BoardFiller::CopyFrom(const BoardFiller& original) {
    spawners = original.spawners;
    hiddenCells = original.hiddenCells;
}

void BoardFiller::FillFirstTime() {
    const bool fillsAll = board.GetLevel().initialBoardFillType == InitialBoardFillType::PreFilledRandomly;
    FillUnseen(fillsAll ? board.GetEmptyCells() : GetReachableCells(board.GetOccupiedCells()), Occasion::FirstTime);
    ShowTiles();
    DropInAll(board.GetHomeCells());
}

bool BoardFiller::Refill() {
    return Fill(GetReachableCells({}) - board.GetUnspawnableCells(), Occasion::Refill);
}

void BoardFiller::ReplaceColoredGems() {
    const CellSet gems = board.GetColoredGems();
    for (const CellIndex cell : gems) board.RemoveBlock(*board.GetBlock(cell));
    const CellSet kept = board.GetHomeCells();
    FillUnseen(gems, Occasion::Replacement);
    DropInAll(board.GetHomeCells() - kept);
}

CellSet BoardFiller::GetReachableCells(CellSet transparent) const {
    CellSet shadow = board.GetCells() - board.GetEmptyCells() - board.GetPassThroughCells() - transparent;
    for (int rows = 1; rows < maxGridSize; rows *= 2) shadow |= shadow.MovedTo(rows * rowStride);
    return board.GetEmptyCells() - shadow;
}

bool BoardFiller::Fill(CellSet free, Occasion occasion) {
    bool hasSpawned = false;
    while (!free.IsEmpty()) {
        const CellIndex cell = (free & GetRowCells(GetRow(free.GetLast()))).GetFirst();
        const PZGameBlockSpawner::Request request{cell, free, occasion == Occasion::FirstTime};
        free -= CellSet::Of(cell);
        PZGameBlock* block = CreateBlock(request, occasion);
        if (!block) continue;
        board.AddBlock(*block, request.FindHome(board, block->GetTemplate()));
        free -= block->GetCells();
        if (occasion == Occasion::Refill) game.GetDropper().DropIn(*block);
        hasSpawned = true;
    }
    return hasSpawned;
}

void BoardFiller::FillUnseen(CellSet free, Occasion occasion) {
    Fill(free, occasion);
    if (game.GetGameMode() == GameMode::Tap1ToMatch2) {
        EnsureMatch(free);
    } else {
        for (int pass = 0; pass < mostClearingPasses; ++pass) {
            const CellSet matched = game.GetMatchFinder().FindMatchedCells() & free;
            if (matched.IsEmpty()) break;
            for (const CellIndex cell : matched) board.RemoveBlock(*board.GetBlock(cell));
            Fill(matched, occasion);
        }
    }
    ForcePotentialMatch();
}

PZGameBlock* BoardFiller::CreateBlock(const PZGameBlockSpawner::Request& request, Occasion occasion) {
    const GemType scripted = game.GetScript().TakeNextGemType(board.currentPlayerIndex);
    if (PZGameBlock* gem = scripted == GemType::None ? nullptr : board.CreateGem(scripted)) return gem;
    if (PZGameBlock* block = occasion == Occasion::Refill ? CreateFromHiddenRows(request) : nullptr) return block;
    return CreateFromSpawner(request);
}

/// The lowest piece of the column comes first. A hidden cell without a piece leaves the choice to the spawner.
PZGameBlock* BoardFiller::CreateFromHiddenRows(const PZGameBlockSpawner::Request& request) {
    const auto& cells = board.GetLevel().cells;
    const auto due = std::ranges::find_if(hiddenCells, [&](CellIndex cell) {
        const BlockTemplate* hidden = cells[cell].block;
        return GetColumn(cell) == GetColumn(request.cell) && (!hidden || request.FindHome(board, *hidden) != noCell);
    });
    if (due == hiddenCells.end()) return nullptr;
    const LevelBoardDef::Cell& cell = cells[*due];
    hiddenCells.erase(due);
    if (!cell.block) return nullptr;
    PZGameBlock& block = board.CreateBlock(*cell.block);
    block.Deserialize(cell.keys);
    return &block;
}

PZGameBlock* BoardFiller::CreateFromSpawner(const PZGameBlockSpawner::Request& request) {
    const int column = GetColumn(request.cell);
    const SpawnInfo* info = spawners[column].GetNextSpawn(game, request);
    if (!info) return nullptr;

    const bool mayDrop =
        IsColoredGem(info->blockTemplate->gemType) && !board.GetLevel().spawners[column].disableItemDrops;
    const std::optional<BattleHooks::ItemDrop> drop = mayDrop ? game.GetHooks().CheckForItemDrop() : std::nullopt;
    if (drop && drop->blockTemplate && !drop->blockTemplate->IsLarge()) {
        PZGameBlock& item = board.CreateBlock(*drop->blockTemplate);
        item.ProcessSpawnParams(std::to_string(drop->spawnItemIndex));
        return &item;
    }
    PZGameBlock& block = board.CreateBlock(*info->blockTemplate);
    if (!info->spawnParams.empty()) block.ProcessSpawnParams(info->spawnParams);
    return &block;
}

void BoardFiller::EnsureMatch(CellSet fresh) {
    if (!game.GetMatchFinder().FindMatchedCells().IsEmpty()) return;
    const CellSet gems = board.GetColoredGems() - board.GetUnmatchableCells() - board.GetShieldedCells();
    const CellIndex cell = (fresh & gems & gems.GetNeighbors()).GetFirst();
    if (cell == noCell) return;
    const CellIndex neighbor = board.random.PickCell(CellSet::Of(cell).GetNeighbors() & gems);
    board.GetBlock(cell)->ChangeGemType(board.GetBlock(neighbor)->GetGemType());
}

void BoardFiller::ForcePotentialMatch() {
    const GemType forced = std::exchange(game.GetScript().forcePotentialMatchGemType, GemType::None);
    if (!IsColoredGem(forced) || game.GetPossibleMoves().empty()) return;
    const PZGameBlock* first =
        board.GetBlock((game.GetPossibleMoves().front().cells & board.GetColoredGems()).GetFirst());
    if (!first) return;
    const GemType found = first->GetGemType();
    const CellSet wereForced = board.GetCellsOf(forced);
    for (const CellIndex cell : board.GetCellsOf(found)) board.GetBlock(cell)->ChangeGemType(forced);
    for (const CellIndex cell : wereForced) board.GetBlock(cell)->ChangeGemType(found);
}

void BoardFiller::DropInAll(CellSet cells) {
    const int boardHeight = board.GetLevel().gridHeight - board.GetLevel().topRow;
    for (CellIndex cell = cells.GetLast(); cell != noCell; cell = cells.GetLast()) {
        game.GetDropper().DropIn(*board.GetBlock(cell), GetRow(cell) - boardHeight);
        cells -= CellSet::Of(cell);
    }
}

void BoardFiller::ShowTiles() {
    for (const CellIndex cell : board.GetTiledCells() | board.GetGroupCells()) {
        for (const Tile* tile : {board.GetGridCell(cell)->GetGroup(), board.GetTile(cell)}) {
            if (!tile) continue;
            BoardChange& change = board.Record(BoardChange::Kind::TileLaid);
            change.to = cell;
            change.look = tile->GetLook();
        }
    }
}
