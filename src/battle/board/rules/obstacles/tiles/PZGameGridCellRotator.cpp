/*
 * Moves the pieces on a two by two tile one place on after a turn. OnEndTurn decides whether it
 * may turn, Rotate waits until the pieces on its cells are at rest, and MovePiecesOn reads the
 * cells and moves what it finds there. The board token is taken before the wait and held until the
 * pieces have been moved.
 */
#include "battle/board/rules/core/Tile.h"
#include "battle/board/rules/flow/PZGame.h"
#include "core/json/FieldReaders.h"
#include "engine/base/Log.h"

namespace {

/// A turntable of two by two cells that carries its pieces a quarter turn clockwise after every turn. It stands still
/// under a large piece, and when one of its cells can hold none.
class PZGameGridCellRotator : public Tile {
    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override {
        Tile::ReadTemplate(keys, content);
        // MovePiecesOn has the four cells written into it, so a template of another size must fail
        // here.
        if (GetTemplate().width != 2 || GetTemplate().height != 2) Throw("a rotator covers two by two cells");
        turnTime = QZUtils::LoadFloat(keys, "turnTime");
    }

    void Deserialize(const JsonObject& keys) override {
        Tile::Deserialize(keys);
        allowLargePiecesInRotator = QZUtils::LoadBool(keys, "_Rotator_allowLargePiecesInRotator", false);
    }

    // This only lets large pieces onto the tile. CanTurn does not ask for the flag and stands
    // still under them all the same.
    bool AllowsLargeBlocks() const override { return allowLargePiecesInRotator; }

    void OnEndTurn() override {
        if (CanTurn()) GetGame().StartRoutine(Rotate(this));
    }

    bool CanTurn() const {
        const PZGameBoard& board = GetBoard();
        if (!board.GetInsideCells().Contains(GetCells())) return false;
        const auto isLarge = [&](CellIndex cell) { return board.GetBlock(cell)->GetTemplate().IsLarge(); };
        // Empty cells are taken out first, because the test reads the block of each cell it is
        // given.
        return (GetCells() & board.GetOccupiedCells()).Where(isLarge).IsEmpty();
    }

    static Routine Rotate(const PZGameGridCellRotator* rotator) {
        const BoardToken token = rotator->GetGame().TakeToken();
        co_await PZGame::WaitForRest(&rotator->GetGame(), rotator->GetCells());
        rotator->MovePiecesOn();
    }

    void MovePiecesOn() const {
        PZGameBoard& board = GetBoard();
        const CellIndex home = GetCell();
        // Each cell is followed by the one its piece goes to. The last, below home, wraps round:
        // (3 + 1) % 4 is 0, which is home.
        const std::array clockwise = {home, OffsetCell(home, 1, 0), OffsetCell(home, 1, 1), OffsetCell(home, 0, 1)};
        std::array<PZGameBoard::Move, clockwise.size()> places{};
        size_t count = 0;
        for (size_t i = 0; i < clockwise.size(); ++i) {
            PZGameBlock* block = board.GetBlock(clockwise[i]);
            // An empty cell gives no move, so a gap travels round with the pieces and `count` may
            // be less than four.
            if (block) places[count++] = {block, clockwise[(i + 1) % clockwise.size()]};
        }
        const std::span moves = std::span(places).first(count);
        board.RecordEffect("turn", GetLook(), home, home, turnTime);
        // The moves go to the board together, since the target of one piece is usually the cell
        // that another is just leaving.
        board.MoveBlocks(moves, BoardChange::Motion::Turn, turnTime);
        // Only after the move, so that a piece that reacts to the turn already stands in its new
        // cell.
        for (const PZGameBoard::Move& move : moves) move.block->OnTurned();
    }

    float turnTime = 0;
    bool allowLargePiecesInRotator = false;
};

}  // namespace

TILE(Rotator, PZGameGridCellRotator);
