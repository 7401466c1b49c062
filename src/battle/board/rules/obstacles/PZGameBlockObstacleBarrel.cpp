#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/PowerGems.h"

namespace {

/// Leaves a random power gem in its cell. Unless a match beside it broke it, that gem is a turn old already.
class PZGameBlockObstacleBarrel : public PZGameBlockObstacle {
    bool DestroyBlock(const Hit& hit) override {
        if (!PZGameBlockObstacle::DestroyBlock(hit)) return false;
        DWGameBlock* gem = DWGameBlock::From(GetBoard().SpawnBlock(RollPowerGem(), GetCell()));
        if (gem && !hit.IsAdjacentMatch()) --gem->madeAfterTurn;
        return true;
    }

    GemType RollPowerGem() const {
        BoardRandom& random = GetBoard().random;
        const std::vector<GemType> colors = GetGame().GetLevel().GetUsedColorGemTypes();
        switch (random.GetRandomIndex(colors.empty() ? 2 : 3)) {
        case 0: return PowerGems::ChooseLineGem(random);
        case 1: return GemType::Power_ClearArea;
        default: return GetColorClearPowerGemType(random.Pick(colors));
        }
    }
};

}  // namespace

OBSTACLE(Barrel, PZGameBlockObstacleBarrel);
