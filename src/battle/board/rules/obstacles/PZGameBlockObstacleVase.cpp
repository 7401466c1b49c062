#include "battle/board/rules/core/PZGameBlockObstacle.h"

namespace {

/// Answers to one colour until its first hit, then to all.
class PZGameBlockObstacleVase : public PZGameBlockObstacle {
    bool OnObstacleDamage(const Hit&) override {
        if (counter > 1) weaknesses.adjacentMatchGemType = GemType::None;
        return true;
    }
};

}  // namespace

OBSTACLE(Vase, PZGameBlockObstacleVase);
