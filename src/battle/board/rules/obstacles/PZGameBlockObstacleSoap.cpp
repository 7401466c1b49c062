/*
 * Answers each hit with a delayed routine that lays bubble tiles on the three by three cells
 * around the soap. The hit itself is accepted at once and does not wait for the bubbles.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/ObstacleKeys.h"

namespace {

/// Every hit makes it cover the cells around it with bubbles; its own too, once it is gone.
class PZGameBlockObstacleSoap : public PZGameBlockObstacle {
    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override {
        PZGameBlockObstacle::ReadTemplate(keys, content);
        bubble = ObstacleKeys::LoadTileTemplate(keys, "spawnedTileTemplate", content);
    }

    bool OnObstacleDamage(const Hit&) override {
        // The routine gets the game, the template and the cell, and not the soap, because this hit
        // may be its last and it may be gone when the routine wakes.
        if (bubble) GetGame().StartRoutine(SpawnBubbles(&GetGame(), bubble, GetCell()));
        return true;
    }

    static Routine SpawnBubbles(PZGame* game, const TileTemplate* bubble, CellIndex center) {
        const BoardToken token = game->TakeToken();
        co_await Seconds(game->GetTimes().pop);
        // The board is read only after both waits, so the bubbles go by the cells as they are
        // then.
        co_await Until([&] { return token.IsNewest(); });

        PZGameBoard& board = game->GetBoard();
        for (int columns = -1; columns <= 1; ++columns) {
            for (int rows = -1; rows <= 1; ++rows) {
                // Asked again before each cell, since the tile just laid may have used up the
                // limit. The rest of the square is then left out.
                if (game->GetSpawnLimits().IsTileProhibited(bubble->name)) co_return;
                const CellIndex cell = OffsetCell(center, columns, rows);
                if (board.GetCellsForBubbles().Contains(cell)) board.LayTile(*bubble, cell, center);
            }
        }
    }

    const TileTemplate* bubble = nullptr;
};

}  // namespace

OBSTACLE(Soap, PZGameBlockObstacleSoap);
