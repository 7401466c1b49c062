/*
 * An obstacle that lays a tile from its template on a random cell when hit. `IsSpent` governs both
 * the laying and the look.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/ObstacleKeys.h"

namespace {

/// Every hit makes it blow one bubble onto a random cell. It looks spent while the level allows no more of them.
class PZGameBlockObstacleFish : public PZGameBlockObstacle {
    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override {
        PZGameBlockObstacle::ReadTemplate(keys, content);
        bubble = ObstacleKeys::LoadTileTemplate(keys, "spawnedTileTemplate", content);
    }

    int GetTileSpawnCount(std::string_view tileName) const override {
        return bubble && bubble->name == tileName ? -1 : 0;
    }

    void OnPlaced() override { ShowWhetherSpent(); }
    // The look is renewed only here and on placing, so a limit reached during a turn shows at the
    // start of the next.
    void OnBeginTurn() override { ShowWhetherSpent(); }

    bool OnObstacleDamage(const Hit&) override {
        // Covers a missing tile too, so `bubble` can be followed below.
        if (IsSpent()) return true;
        PZGameBoard& board = GetBoard();
        const CellIndex target = board.random.PickCell(board.GetCellsForBubbles());
        // Without a free cell the hit counts all the same.
        if (target != noCell) board.LayTile(*bubble, target, GetCell());
        return true;
    }

    // The null test has to come first, as the name is read through the pointer.
    bool IsSpent() const { return !bubble || GetGame().GetSpawnLimits().IsTileProhibited(bubble->name); }
    void ShowWhetherSpent() { Pose(IsSpent() ? "spent" : nullptr); }

    const TileTemplate* bubble = nullptr;
};

}  // namespace

OBSTACLE(Fish, PZGameBlockObstacleFish);
