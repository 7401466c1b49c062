#include "battle/board/rules/core/PZGameBlockObstacle.h"

namespace {

/// Is open in every second turn, and then one hit takes its diamond. Abilities and rockets crack it at any time.
class PZGameBlockObstacleSafe : public PZGameBlockObstacle {
    bool OnObstacleDamage(const Hit& hit) override {
        if (!isOpen && hit.type != DestroyType::Ability && hit.type != DestroyType::SpaceRocket) return false;
        counter = startingCounter = 1;
        return true;
    }

    void OnEndTurn() override {
        PZGameBlockObstacle::OnEndTurn();
        isOpen = !isOpen;
        Pose(isOpen ? "open" : nullptr);
    }

    bool isOpen = false;
};

}  // namespace

OBSTACLE(Safe, PZGameBlockObstacleSafe);
