#include "battle/board/rules/core/PZGameBlockObstacle.h"

namespace {

/// Stands fast until a hit knocks it off its foot; then it falls like a gem.
class PZGameBlockObstacleSnowGlobe : public PZGameBlockObstacle {
    bool OnObstacleDamage(const Hit&) override {
        if (counter > 1) canBeDropped = true;
        return true;
    }
};

}  // namespace

OBSTACLE(SnowGlobe, PZGameBlockObstacleSnowGlobe);
