#include "battle/board/rules/core/PZGameBlockObstacle.h"

namespace {

/// A hit only makes it look out of its hole. It can be hurt until the end of the next turn; after an ability, of this
/// one.
class PZGameBlockObstacleMole : public PZGameBlockObstacle {
    bool OnObstacleDamage(const Hit& hit) override {
        if (isOut) return true;
        isOut = true;
        staysOut = hit.type != DestroyType::Ability;
        Pose("out");
        return false;
    }

    void OnBeginTurn() override { staysOut = false; }

    void OnEndTurn() override {
        PZGameBlockObstacle::OnEndTurn();
        if (staysOut) return;
        isOut = false;
        Pose(nullptr);
    }

    bool isOut = false;
    bool staysOut = false;
};

}  // namespace

OBSTACLE(Mole, PZGameBlockObstacleMole);
