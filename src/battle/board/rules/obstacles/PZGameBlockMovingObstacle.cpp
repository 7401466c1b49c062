/*
 * An obstacle that can swap places with a coloured gem next to it when the turn ends. `MayMove`
 * decides whether it goes at all, `GetNextMovement` takes an entry from the move list, and
 * `GetSteps` turns that into cells, of which those with a movable coloured gem remain. Falls and
 * matches during the turn set and clear the flag that can hold it back.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "core/json/EnumReaders.h"
#include "engine/base/Log.h"

namespace {

// Single bits, so that one entry can allow several directions: Up and Left together are 1 + 4 = 5.
enum class MovementDirectionFlag { Up = 1, Down = 2, Left = 4, Right = 8 };
ENUM_NAMES(MovementDirectionFlag, Up, Down, Left, Right);

enum class MovementType { Random, Sequential };
ENUM_NAMES(MovementType, Random, Sequential);

/// Where one entry of a move list, such as "Up, Left", can lead from `cell`.
CellSet GetSteps(MovementDirectionFlag flags, CellIndex cell) {
    const auto step = [&](MovementDirectionFlag flag, int columns, int rows) {
        const bool isAllowed = (static_cast<int>(flags) & static_cast<int>(flag)) != 0;
        return CellSet::Of(isAllowed ? OffsetCell(cell, columns, rows) : noCell);
    };
    using enum MovementDirectionFlag;
    // Rows are counted from the top, so Up is one row less.
    return step(Up, 0, -1) | step(Down, 0, 1) | step(Left, -1, 0) | step(Right, 1, 0);
}

/// After every turn it trades places with a plain gem beside it, in a direction from its template's "moveList".
class PZGameBlockMovingObstacle : public PZGameBlockObstacle {
    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override {
        PZGameBlockObstacle::ReadTemplate(keys, content);
        if (GetTemplate().IsLarge()) Throw("a moving obstacle covers one cell");
        movementType = QZUtils::LoadEnum(keys, "movementType", MovementType::Random);
        dontMoveIfDropped = QZUtils::LoadBool(keys, "dontMoveIfDropped", true);
        skipFirstTurn = QZUtils::LoadBool(keys, "skipFirstTurn", false);
        for (const std::string& entry : QZUtils::LoadList<std::string>(keys, "moveList")) {
            const auto flags = QZUtils::TryParseEnum<MovementDirectionFlag>(entry);
            if (!flags) throw FieldError(FieldError::Kind::BadText, "moveList", entry);
            moveList.push_back(*flags);
        }
    }

    // Only a match clears the flag, so what counts is whether the fall or the match came last.
    void OnFell() override { droppedThisTurn = true; }
    void OnMatchMade() override { droppedThisTurn = false; }
    // An empty list must not reach `GetNextMovement`, which would divide by its size.
    bool HasEndOfTurnEffect() const override { return !moveList.empty(); }

    bool ProcessEndOfTurnEffect() override {
        if (!MayMove()) return true;
        PZGameBoard& board = GetBoard();
        // Tested before a movement is taken, so that waiting uses up no step of a sequential list.
        if (board.AreAnyBlocksInMotion(GetCells() | GetCells().GetNeighbors())) return false;

        const CellSet loose = board.GetColoredGems() - board.GetImmovableCells();
        // If no loose gem lies that way it stays where it is, but a sequential list has moved on
        // all the same.
        const CellIndex target = board.random.PickCell(GetSteps(GetNextMovement(), GetCell()) & loose);
        if (target != noCell)
            board.SwapBlocks(GetCell(), target, BoardChange::Motion::Step, GetGame().GetTimes().slide);
        return true;
    }

    bool MayMove() const {
        if (!IsInPlay() || GetBoard().GetImmovableCells().Contains(GetCell())) return false;
        if (dontMoveIfDropped && droppedThisTurn) return false;
        // With `skipFirstTurn`, a `turnCount` of 1 holds it back, unless the game itself is in
        // turn 1.
        return !skipFirstTurn || turnCount > 1 || GetGame().GetTurnCount() == 1;
    }

    MovementDirectionFlag GetNextMovement() {
        if (movementType == MovementType::Random) return GetBoard().random.Pick(moveList);
        // Goes round the list: three entries are taken as 0, 1, 2, 0.
        return moveList[stepCount++ % moveList.size()];
    }

    std::vector<MovementDirectionFlag> moveList;
    MovementType movementType = MovementType::Random;
    size_t stepCount = 0;
    bool dontMoveIfDropped = true;
    /// One that came during play waits a turn before its first step.
    bool skipFirstTurn = false;
    bool droppedThisTurn = false;
};

}  // namespace

OBSTACLE(Moving, PZGameBlockMovingObstacle);
