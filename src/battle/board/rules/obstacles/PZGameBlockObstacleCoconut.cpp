#include "battle/board/rules/core/PZGameBlockObstacle.h"

namespace {

/// Once a power gem has cracked it, matches beside it hurt it too.
class PZGameBlockObstacleCoconut : public PZGameBlockObstacle {
    bool OnObstacleDamage(const Hit&) override {
        if (counter > 1) weaknesses.destroyedByAdjacentMatch_Orthogonal = true;
        return true;
    }
};

}  // namespace

OBSTACLE(Coconut, PZGameBlockObstacleCoconut);
