/*
 * Defines an obstacle that is replaced by a random line, area or colour clearing gem once it is
 * destroyed.
 */
#include "battle/board/core/PZGameBlockObstacle.h"
#include "battle/board/flow/PZGame.h"

namespace {

/// Leaves a random power gem in its cell.
class PZGameBlockObstacleBarrel : public PZGameBlockObstacle {
    bool DestroyBlock(const Hit& hit) override {
        // A hit that the base class does not accept as destruction must leave no gem.
        if (!PZGameBlockObstacle::DestroyBlock(hit)) return false;
        GetBoard().SpawnBlock(RollPowerGem(), GetCell());
        return true;
    }

    GemType RollPowerGem() const {
        BoardRandom& random = GetBoard().random;
        const std::vector<GemType> colors = GetGame().GetLevel().GetUsedColorGemTypes();
        // Without colours the choice is between the first two cases, so the default branch does
        // not pick from an empty list.
        switch (random.GetRandomIndex(colors.empty() ? 2 : 3)) {
        case 0: return random.FlipCoin() ? GemType::Power_ClearHorizontal : GemType::Power_ClearVertical;
        case 1: return GemType::Power_ClearArea;
        default: return GetColorClearPowerGemType(random.Pick(colors));
        }
    }
};

}  // namespace

OBSTACLE(Barrel, PZGameBlockObstacleBarrel);
