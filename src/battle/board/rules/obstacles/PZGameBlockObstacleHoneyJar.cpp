#include "battle/board/rules/core/PZGameBlockObstacle.h"

namespace {

/// Falls like a gem until a hit spills it; then it sticks where it is.
class PZGameBlockObstacleHoneyJar : public PZGameBlockObstacle {
    bool OnObstacleDamage(const Hit&) override {
        if (counter > 1) canBeDropped = false;
        return true;
    }
};

}  // namespace

OBSTACLE(HoneyJar, PZGameBlockObstacleHoneyJar);
