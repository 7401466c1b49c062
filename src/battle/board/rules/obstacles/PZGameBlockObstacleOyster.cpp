#include "battle/board/rules/core/PZGameBlockObstacle.h"

namespace {

/// One hit opens it and the next one takes it. It closes again after a turn without a hit.
class PZGameBlockObstacleOyster : public PZGameBlockObstacle {
    void OnPlaced() override { SetOpen(false); }
    void OnBeginTurn() override { tookDamage = false; }

    bool OnObstacleDamage(const Hit&) override {
        tookDamage = true;
        if (isOpen) return true;
        SetOpen(true);
        return false;
    }

    void OnEndTurn() override {
        PZGameBlockObstacle::OnEndTurn();
        if (!tookDamage) SetOpen(false);
    }

    void SetOpen(bool open) {
        isOpen = open;
        counter = open ? 1 : 2;
        Pose(open ? "open" : nullptr);
    }

    bool isOpen = false;
    bool tookDamage = false;
};

}  // namespace

OBSTACLE(Oyster, PZGameBlockObstacleOyster);
