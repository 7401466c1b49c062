#include "battle/board/rules/obstacles/bases/LinkedObstacle.h"

namespace {

/// Takes many hits, but the first stone of a group that breaks takes all the others with it.
class PZGameBlockObstacleStone : public LinkedObstacle {
    bool DestroyBlock(const Hit& hit) override {
        if (!LinkedObstacle::DestroyBlock(hit)) return false;
        if (!hit.silent) DestroyPartners(hit);
        return true;
    }
};

}  // namespace

OBSTACLE(Stone, PZGameBlockObstacleStone);
