/*
 * An obstacle that checks its goal after each hit. The first hit to find the goal reached sets a
 * flag shared by the whole board and then strikes all obstacles of this type.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"

namespace {

/// Every hit sends a bird to its goal. When that is reached, all birdhouses fall down.
class PZGameBlockObstacleBirdhouse : public PZGameBlockObstacle {
    // A newly placed one clears the flag, so that the fall can be set off again.
    void OnPlaced() override { GetBoard().shared.birdhousesDestroyed = false; }

    bool CanBeDestroyed(const Hit& hit) const override {
        // `HitAllBirdhouses` strikes with this type, which must get through whatever the base
        // class says.
        return hit.type == DestroyType::None || PZGameBlockObstacle::CanBeDestroyed(hit);
    }

    bool DestroyBlock(const Hit& hit) override {
        const bool isDestroyed = PZGameBlockObstacle::DestroyBlock(hit);
        DWGameBoard& board = GetBoard();
        if (!board.shared.birdhousesDestroyed &&
            board.IsGoalCompleted(board.FindGoal(GetGemType(), GetObstacleType()))) {
            // Set before the hits go out, since they can lead back into this method and would
            // start another round.
            board.shared.birdhousesDestroyed = true;
            HitAllBirdhouses(hit.silent);
        }
        return isDestroyed;
    }

    void HitAllBirdhouses(bool silent) {
        GemMatch& match = GetGame().NewMatch();
        for (const CellIndex cell : GetBoard().GetCellsOf(GetObstacleType())) {
            PZGameBlock& birdhouse = *GetBoard().GetBlock(cell);
            birdhouse.startingCounter = 1;
            match.Add(cell, &birdhouse);
            GetGame().DestroyBlock(birdhouse, {.type = DestroyType::None, .match = &match, .silent = silent});
        }
    }
};

}  // namespace

OBSTACLE(Birdhouse, PZGameBlockObstacleBirdhouse);
