#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/LinkedObstacle.h"

namespace {

/// One panel of a sign. It counts for its goal when it is hit, but stays until all panels of its group are.
class PZGameBlockObstacleBillboard : public LinkedObstacle {
    bool DestroyBlock(const Hit& hit) override {
        if (!LinkedObstacle::DestroyBlock(hit)) return false;
        DestroyPartners(hit);
        return true;
    }

    bool CanBeDestroyed(const Hit& hit) const override {
        const auto hasHitsLeft = [&](CellIndex cell) { return GetBoard().GetBlock(cell)->counter > 0; };
        return LinkedObstacle::CanBeDestroyed(hit) && (counter > 0 || GetPartners().Where(hasHitsLeft).IsEmpty());
    }

    bool OnObstacleDamage(const Hit&) override {
        if (counter <= 0) return true;
        GetBoard().AddBlockTally(*this);
        ChangeGemType(GemType::None);  // so that its end does not count it again
        if (counter == 1) Pose("lit");
        return true;
    }
};

}  // namespace

OBSTACLE(Billboard, PZGameBlockObstacleBillboard);
