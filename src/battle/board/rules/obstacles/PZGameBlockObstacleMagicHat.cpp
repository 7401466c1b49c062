#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"

namespace {

/// Never breaks; every hit pulls one piece for its goal out of it. It looks empty once that goal is reached.
class PZGameBlockObstacleMagicHat : public PZGameBlockObstacle {
    void OnBeginTurn() override {
        const DWGameBoard& board = GetBoard();
        if (board.IsGoalCompleted(board.FindGoal(GetGemType(), GetObstacleType()))) Pose("empty");
    }

    int GetSpawnCount(GemType gemType, ObstacleType obstacleType) const override {
        return MatchesType(gemType, obstacleType) ? -1 : 0;
    }
};

}  // namespace

OBSTACLE(MagicHat, PZGameBlockObstacleMagicHat);
