/*
 * Turns each ability into an action on a cell, which Apply hands to the Run routine. Run waits
 * until the board is at rest and then acts cell by cell, with a pause after each. The actions run
 * later than the method that made them, so they capture the game or board itself and copies of the
 * rest, not the GemOperations object.
 */
#include "battle/board/rules/powers/GemOperations.h"

#include "battle/board/rules/flow/BoardShuffler.h"
#include "battle/board/rules/flow/PZGame.h"

namespace {

/// Where each piece ends up when every line has traded with the next.
std::vector<PZGameBoard::Move> PlanLineSwaps(const PZGameBoard& board, const std::vector<CellSet>& lines) {
    const CellSet loose = board.GetSwappableCells();
    std::array<PZGameBlock*, cellIndexCount> pieces{};
    for (const CellIndex cell : loose) pieces[cell] = board.GetBlock(cell);
    for (size_t i = 1; i < lines.size(); ++i) {
        const int offset = lines[i].GetFirst() - lines[i - 1].GetFirst();
        for (const CellIndex cell : (lines[i - 1] & loose)) {
            // The trades build on each other: lines A, B, C become B, A, C and then B, C, A, so
            // the pieces of the first line end up in the last.
            if (loose.Contains(cell + offset)) std::swap(pieces[cell], pieces[cell + offset]);
        }
    }
    std::vector<PZGameBoard::Move> moves;
    for (const CellIndex cell : loose) {
        if (pieces[cell]->GetCell() != cell) moves.push_back({pieces[cell], cell});
    }
    return moves;
}

}  // namespace

void GemOperations::DestroyGems(CellSet cells) {
    const Hit hit{DestroyType::Ability, &game.NewMatch()};
    // A match that would hit no piece stays out of the list.
    if (cells.Overlaps(game.GetBoard().GetOccupiedCells())) game.AddToMatchList(*hit.match);
    // `used` lives in the action, so all steps of this operation share one set.
    Apply(cells, [&game = game, hit, used = CellSet()](CellIndex cell) mutable {
        game.DestroyBlockDirectional(cell, hit, &used);
    });
}

void GemOperations::SwapColors(CellSet cells, GemType toGemType) {
    Apply(cells & game.GetBoard().GetColoredGems(), [&board = game.GetBoard(), toGemType](CellIndex cell) {
        // Tested again, since the piece in the cell may have changed during the wait and the
        // earlier steps.
        if (board.GetColoredGems().Contains(cell)) board.GetBlock(cell)->ChangeGemType(toGemType);
    });
}

void GemOperations::ModifyGems(CellSet cells, const GemMark& mark, GemType newGemType) {
    Apply(cells, [&board = game.GetBoard(), mark, newGemType](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block) return;
        if (newGemType != GemType::None && IsColoredGem(block->GetGemType())) block->ChangeGemType(newGemType);
        mark.PutOn(*block);
    });
}

void GemOperations::StealGems(CellSet cells, int ownerPlayerIndex) {
    Apply(cells, [&board = game.GetBoard(), ownerPlayerIndex](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block) return;
        block->ownerPlayerIndex = ownerPlayerIndex;
        block->ShowChange();
    });
}

void GemOperations::AddToGemCounters(CellSet cells, int count) {
    Apply(cells, [&board = game.GetBoard(), count](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block || !block->GetModifier()) return;
        const int least = block->GetModifier()->kind == GemModifier::Multiplier ? 2 : 1;
        // A multiplier of 3 with a count of -5 comes to max(-2, 2) = 2.
        block->counter = std::max(block->counter + count, least);
        block->ShowChange();
    });
}

void GemOperations::ShuffleAreas(std::vector<CellSet> areas) {
    ApplyOnce([&game = game, areas = std::move(areas)] {
        for (const CellSet area : areas) BoardShuffler::Shuffle(game, area);
    });
}

void GemOperations::SwapLines(std::vector<CellSet> lines) {
    ApplyOnce([&game = game, lines = std::move(lines)] {
        PZGameBoard& board = game.GetBoard();
        board.MoveBlocks(PlanLineSwaps(board, lines), BoardChange::Motion::Shuffle, game.GetTimes().shuffle);
    });
}

void GemOperations::RandomizeBlocks() {
    ApplyOnce([&game = game] { BoardShuffler::RandomizeBlocks(game); });
}

CellSet GemOperations::PickRandom(PZGame& game, CellSet cells, int count) {
    if (count >= cells.GetCount()) return cells;
    CellSet picked;
    for (int i = 0; i < count; ++i) {
        // Leaves out what is picked already, so that the cells are all different.
        picked |= CellSet::Of(game.GetScript().PickRandomGridCell(cells - picked, game.GetBoard().random));
    }
    return picked;
}

void GemOperations::ApplyOnce(std::function<void()> action) {
    // Run works by cells, so a single one, the board's first, makes the action run once.
    Apply(CellSet::Of(game.GetBoard().GetCells().GetFirst()), [action = std::move(action)](CellIndex) { action(); });
}

void GemOperations::Apply(CellSet cells, Action action) {
    // Moves `done` away, so one object serves one operation.
    game.SettleAndKeepTurn(std::move(done));
    game.StartRoutine(Run(&game, cells & game.GetBoard().GetCells(), std::move(action)));
}

Routine GemOperations::Run(PZGame* game, CellSet cells, Action action) {
    const BoardToken token = game->TakeToken();
    const CellSet all = game->GetBoard().GetCells();
    // Without this wait, pieces could still be on the move when the first action looks up its
    // cell.
    co_await PZGame::WaitForRest(game, all);
    for (const CellIndex cell : cells) {
        action(cell);
        co_await Seconds(game->GetTimes().abilityStep);
    }
}
