#include "battle/board/rules/powers/GemOperations.h"

#include "battle/board/rules/flow/BoardShuffler.h"
#include "battle/board/rules/flow/PZGame.h"

void GemOperations::DestroyGems(CellSet cells) {
    const Hit hit{DestroyType::Ability, &game.NewMatch()};
    Apply(cells, [&game = game, hit, used = CellSet()](CellIndex cell) mutable {
        game.DestroyBlockDirectional(cell, hit, &used);
    });
}

void GemOperations::DestroyRandomGems(int count, GemType gemType) {
    DestroyGems(PickRandom(GetGems(gemType), count));
}

void GemOperations::DestroyModifiedGems(int count, GemModifier modifier) {
    DestroyGems(PickRandom(game.GetBoard().GetModifiedGems(modifier), count));
}

void GemOperations::DestroyGemsInRows(std::span<const int> rows) {
    CellSet cells;
    for (const int row : rows) cells |= CellSet::OfArea(0, row, maxGridSize, 1);
    DestroyGems(cells);
}

void GemOperations::DestroyGemsInColumns(std::span<const int> columns) {
    CellSet cells;
    for (const int column : columns) cells |= CellSet::OfArea(column, 0, 1, maxGridSize);
    DestroyGems(cells);
}

void GemOperations::DestroyRandomArea(int width, int height) {
    DestroyGems(BoardShuffler::ChooseArea(game, -1, -1, width, height));
}

void GemOperations::SwapColors(CellSet cells, GemType toGemType) {
    Apply(cells & GetGems(GemType::None), [&board = game.GetBoard(), toGemType](CellIndex cell) {
        if (board.GetColoredGems().Contains(cell)) board.GetBlock(cell)->ChangeGemType(toGemType);
    });
}

void GemOperations::SwapRandomGems(int count, GemType toGemType, GemType fromGemType) {
    SwapColors(PickRandom(GetGems(fromGemType) - game.GetBoard().GetCellsOf(toGemType), count), toGemType);
}

void GemOperations::SwapModifiedGemColor(GemModifier modifier, GemType toGemType, int count) {
    const PZGameBoard& board = game.GetBoard();
    SwapColors(PickRandom(board.GetModifiedGems(modifier) - board.GetCellsOf(toGemType), count), toGemType);
}

void GemOperations::ModifyGems(CellSet cells, const Mark& mark) {
    Apply(cells, [&board = game.GetBoard(), mark](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (block) block->SetGemModifier(mark.modifier, mark.param1, mark.param2, mark.ownerPlayerIndex);
    });
}

void GemOperations::ModifyRandomGems(int count, const Mark& mark, GemType replacedGemType, GemType newGemType) {
    PZGameBoard& board = game.GetBoard();
    const CellSet plain = GetGems(replacedGemType) - board.GetModifiedGems(GemModifier::None);
    const auto fits = [&](CellIndex cell) {
        return newGemType != GemType::None || board.GetBlock(cell)->CanReceiveGemModifier(mark.modifier);
    };
    const CellSet chosen = PickRandom(plain.Where(fits), count);
    for (const CellIndex cell : newGemType == GemType::None ? CellSet() : chosen) {
        board.GetBlock(cell)->ChangeGemType(newGemType);
    }
    ModifyGems(chosen, mark);
}

void GemOperations::ModifyRandomGems(int count, const Mark& mark, GemModifier replacedModifier) {
    ModifyGems(PickRandom(game.GetBoard().GetModifiedGems(replacedModifier), count), mark);
}

void GemOperations::ModifyGemsInRows(int startingRow, int rowCount, const Mark& mark) {
    ModifyGems(CellSet::OfArea(0, startingRow, maxGridSize, rowCount), mark);
}

void GemOperations::ModifyGemsInColumns(int startingColumn, int columnCount, const Mark& mark) {
    ModifyGems(CellSet::OfArea(startingColumn, 0, columnCount, maxGridSize), mark);
}

void GemOperations::ModifyAllGemsOfColor(GemType gemType, const Mark& mark) {
    ModifyGems(GetGems(gemType), mark);
}

void GemOperations::StealRandomGems(int ownerPlayerIndex, int count, GemType gemType, GemModifier modifier) {
    PZGameBoard& board = game.GetBoard();
    const CellSet others = board.GetModifiedGems(modifier) - board.GetModifiedGems(modifier, ownerPlayerIndex);
    Apply(PickRandom(others & GetGems(gemType), count), [&board, ownerPlayerIndex](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block) return;
        block->ownerPlayerIndex = ownerPlayerIndex;
        block->ShowChange();
    });
}

void GemOperations::AddToGemCounter(int playerIndex, GemModifier modifier, int count) {
    AddToCounters(game.GetBoard().GetModifiedGems(modifier, playerIndex), count);
}

void GemOperations::AddToCountdownGems(AffectedPlayer whose, int count) {
    int playerIndex = -1;
    if (whose == AffectedPlayer::Owner) playerIndex = game.GetBoard().currentPlayerIndex;
    if (whose == AffectedPlayer::Opponent) playerIndex = 1 - game.GetBoard().currentPlayerIndex;
    AddToGemCounter(playerIndex, GemModifier::Countdown, count);
}

void GemOperations::ProcessCountdownSubmissionGems() {
    const PZGameBoard& board = game.GetBoard();
    const auto countsDown = [&](CellIndex cell) {
        return board.GetBlock(cell)->GetModifier()->param2 == BoxedValue(true);
    };
    AddToCounters(board.GetModifiedGems(GemModifier::Submission).Where(countsDown), -1);
}

void GemOperations::ShuffleArea(CellSet area) {
    ApplyOnce([&game = game, area] { BoardShuffler::Shuffle(game, area); });
}

void GemOperations::RandomizeBlocks() {
    ApplyOnce([&game = game] { BoardShuffler::RandomizeBlocks(game); });
}

CellSet GemOperations::GetGems(GemType gemType) const {
    return gemType == GemType::None ? game.GetBoard().GetColoredGems() : game.GetBoard().GetCellsOf(gemType);
}

CellSet GemOperations::PickRandom(CellSet cells, int count) const {
    if (count < 0 || count >= cells.GetCount()) return cells;
    CellSet picked;
    for (int i = 0; i < count; ++i) {
        picked |= CellSet::Of(game.GetScript().PickRandomGridCell(cells - picked, game.GetBoard().random));
    }
    return picked;
}

void GemOperations::AddToCounters(CellSet cells, int count) {
    Apply(cells, [&board = game.GetBoard(), count](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block || !block->GetModifier()) return;
        const int least = block->GetModifier()->kind == GemModifier::Multiplier ? 2 : 1;
        block->counter = std::max(block->counter + count, least);
        block->ShowChange();
    });
}

void GemOperations::ApplyOnce(std::function<void()> action) {
    Apply(CellSet::Of(game.GetBoard().GetCells().GetFirst()), [action](CellIndex) { action(); });
}

void GemOperations::Apply(CellSet cells, Action action) {
    game.SettleAndKeepTurn(std::move(done));
    game.StartRoutine(Run(&game, cells & game.GetBoard().GetCells(), std::move(action)));
}

Routine GemOperations::Run(PZGame* game, CellSet cells, Action action) {
    const BoardToken token = game->TakeToken();
    const CellSet all = game->GetBoard().GetCells();
    co_await PZGame::WaitForRest(game, all);
    for (const CellIndex cell : cells) {
        action(cell);
        co_await Seconds(game->GetTimes().abilityStep);
    }
}
