#include "battle/board/rules/powers/GemOperations.h"

#include "battle/board/rules/flow/BoardShuffler.h"
#include "battle/board/rules/flow/PZGame.h"

namespace {

CellSet Join(const std::vector<CellSet>& parts) {
    CellSet all;
    for (const CellSet part : parts) all |= part;
    return all;
}

/// Where each piece ends up when every line has traded with the next.
std::vector<PZGameBoard::Move> PlanLineSwaps(const PZGameBoard& board, const std::vector<CellSet>& lines) {
    const CellSet loose = board.GetSwappableCells();
    std::array<PZGameBlock*, cellIndexCount> pieces{};
    for (const CellIndex cell : loose) pieces[cell] = board.GetBlock(cell);
    for (size_t i = 1; i < lines.size(); ++i) {
        const int offset = lines[i].GetFirst() - lines[i - 1].GetFirst();
        for (const CellIndex cell : (lines[i - 1] & loose)) {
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
    if (cells.Overlaps(game.GetBoard().GetOccupiedCells())) game.AddToMatchList(*hit.match);
    Apply(cells, [&game = game, hit, used = CellSet()](CellIndex cell) mutable {
        game.DestroyBlockDirectional(cell, hit, &used);
    });
}

void GemOperations::DestroyRandomGems(int count, GemType gemType) {
    DestroyGems(PickRandom(game.GetBoard().GetColoredGems(gemType), count));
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
    Apply(cells & game.GetBoard().GetColoredGems(), [&board = game.GetBoard(), toGemType](CellIndex cell) {
        if (board.GetColoredGems().Contains(cell)) board.GetBlock(cell)->ChangeGemType(toGemType);
    });
}

void GemOperations::SwapRandomGems(int count, GemType toGemType, GemType fromGemType) {
    SwapColors(PickRandom(game.GetBoard().GetColoredGems(fromGemType) - game.GetBoard().GetCellsOf(toGemType), count),
               toGemType);
}

void GemOperations::SwapModifiedGemColor(GemModifier modifier, GemType toGemType, int count) {
    const PZGameBoard& board = game.GetBoard();
    SwapColors(PickRandom(board.GetModifiedGems(modifier) - board.GetCellsOf(toGemType), count), toGemType);
}

void GemOperations::ModifyGems(CellSet cells, const GemMark& mark, GemType newGemType) {
    PZGameBoard& board = game.GetBoard();
    const bool recolors = newGemType != GemType::None;
    cells &= recolors ? board.GetColoredGems() : GemModifiers::GetReceivers(board, mark.modifier);
    Apply(cells, [&board, mark, recolors, newGemType](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block) return;
        if (recolors) block->ChangeGemType(newGemType);
        mark.PutOn(*block);
    });
}

void GemOperations::ModifyRandomGems(int count, const GemMark& mark, GemType replacedGemType, GemType newGemType) {
    const PZGameBoard& board = game.GetBoard();
    CellSet plain = board.GetColoredGems(replacedGemType) - board.GetModifiedGems(GemModifier::None);
    if (newGemType == GemType::None) plain &= GemModifiers::GetReceivers(board, mark.modifier);
    ModifyGems(PickRandom(plain, count), mark, newGemType);
}

void GemOperations::ModifyRandomGems(int count, const GemMark& mark, GemModifier replacedModifier) {
    ModifyGems(PickRandom(game.GetBoard().GetModifiedGems(replacedModifier), count), mark);
}

void GemOperations::ModifyGemsInRows(int startingRow, int rowCount, const GemMark& mark) {
    ModifyGems(CellSet::OfArea(0, startingRow, maxGridSize, rowCount), mark);
}

void GemOperations::ModifyGemsInColumns(int startingColumn, int columnCount, const GemMark& mark) {
    ModifyGems(CellSet::OfArea(startingColumn, 0, columnCount, maxGridSize), mark);
}

void GemOperations::ModifyAllGemsOfColor(GemType gemType, const GemMark& mark) {
    ModifyGems(game.GetBoard().GetColoredGems(gemType), mark);
}

void GemOperations::StealGems(CellSet cells, int ownerPlayerIndex) {
    Apply(cells, [&board = game.GetBoard(), ownerPlayerIndex](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block) return;
        block->ownerPlayerIndex = ownerPlayerIndex;
        block->ShowChange();
    });
}

void GemOperations::StealRandomGems(int ownerPlayerIndex, int count, GemType gemType, GemModifier modifier) {
    const CellSet others = GetStealableGems(game.GetBoard(), ownerPlayerIndex, gemType, modifier);
    StealGems(PickRandom(others, count), ownerPlayerIndex);
}

// A submission belongs to its hold, whoever owns the gem.
CellSet GemOperations::GetStealableGems(const PZGameBoard& board, int thiefIndex, GemType gemType,
                                        GemModifier modifier) {
    const CellSet others = board.GetModifiedGems(modifier) - board.GetModifiedGems(modifier, thiefIndex);
    return (others & board.GetColoredGems(gemType)) - board.GetModifiedGems(GemModifier::Submission);
}

void GemOperations::AddToGemCounter(int playerIndex, GemModifier modifier, int count) {
    Apply(game.GetBoard().GetModifiedGems(modifier, playerIndex), [&board = game.GetBoard(), count](CellIndex cell) {
        PZGameBlock* block = board.GetBlock(cell);
        if (!block || !block->GetModifier()) return;
        const int least = block->GetModifier()->kind == GemModifier::Multiplier ? 2 : 1;
        block->counter = std::max(block->counter + count, least);
        block->ShowChange();
    });
}

void GemOperations::ShuffleAreas(std::vector<CellSet> areas) {
    const CellSet all = Join(areas);
    ApplyOnce(all, [&game = game, areas = std::move(areas)] {
        for (const CellSet area : areas) BoardShuffler::Shuffle(game, area);
    });
}

void GemOperations::SwapLines(std::vector<CellSet> lines) {
    const CellSet all = Join(lines);
    ApplyOnce(all, [&game = game, lines = std::move(lines)] {
        PZGameBoard& board = game.GetBoard();
        board.MoveBlocks(PlanLineSwaps(board, lines), BoardChange::Motion::Shuffle, game.GetTimes().shuffle);
    });
}

void GemOperations::RandomizeBlocks() {
    ApplyOnce(game.GetBoard().GetCells(), [&game = game] { BoardShuffler::RandomizeBlocks(game); });
}

CellSet GemOperations::PickRandom(CellSet cells, int count) const {
    if (count < 0 || count >= cells.GetCount()) return cells;
    CellSet picked;
    for (int i = 0; i < count; ++i) {
        picked |= CellSet::Of(game.GetScript().PickRandomGridCell(cells - picked, game.GetBoard().random));
    }
    return picked;
}

void GemOperations::ApplyOnce(CellSet cells, std::function<void()> action) {
    Start(cells, CellSet::Of(game.GetBoard().GetCells().GetFirst()),
          [action = std::move(action)](CellIndex) { action(); });
}

void GemOperations::Start(CellSet announced, CellSet steps, Action action) {
    const CellSet all = game.GetBoard().GetCells();
    auto begin = [&game = game, done = std::move(done), steps = steps & all, action = std::move(action)] {
        game.SettleAndKeepTurn(done);
        game.StartRoutine(Run(&game, steps, action));
    };
    if (!announce) return begin();
    announce(announced & all, std::move(begin));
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
