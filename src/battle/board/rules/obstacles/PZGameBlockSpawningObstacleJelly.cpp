#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/PZGameBlockSpawningObstacle.h"

namespace {

/// After a turn in which no jelly was destroyed it swallows a plain gem beside it. The level says how many jellies
/// may do so in one turn.
class PZGameBlockSpawningObstacleJelly : public PZGameBlockSpawningObstacle {
    void OnBeginTurn() override { GetBoard().shared.jellyCount = 0; }

    bool HasEndOfTurnEffect() const override {
        return GetBoard().tallies.destroyedThisTurn.Get(GetGemType(), GetObstacleType()) < 1;
    }

    bool ProcessEndOfTurnEffect() override {
        PZGameBoard& board = GetBoard();
        const int mostSpawns = board.GetLevel().maxJellySpawnsPerTurn;
        if (mostSpawns >= 0 && board.shared.jellyCount >= mostSpawns) return true;
        if (!board.GetGridCell(GetCell())->AllowsSpawnBlock()) return true;

        const CellSet candidates = GetCells().GetNeighbors() & board.GetColoredGems();
        if (board.AreAnyBlocksInMotion(candidates | GetCells())) return false;
        if (SpawnInto(candidates)) ++board.shared.jellyCount;
        return true;
    }
};

}  // namespace

OBSTACLE(Jelly, PZGameBlockSpawningObstacleJelly);
