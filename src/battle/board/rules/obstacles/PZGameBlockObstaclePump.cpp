#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/PZGameBlockSpawningObstacle.h"

namespace {

/// Every hit makes it spray one piece somewhere on the board, into an empty cell or in place of a plain gem.
class PZGameBlockObstaclePump : public PZGameBlockSpawningObstacle {
    bool OnObstacleDamage(const Hit&) override {
        const PZGameBoard& board = GetBoard();
        SpawnInto(board.GetEmptyCells() | (board.GetColoredGems() & board.GetInsideCells()));
        return true;
    }
};

}  // namespace

OBSTACLE(Pump, PZGameBlockObstaclePump);
