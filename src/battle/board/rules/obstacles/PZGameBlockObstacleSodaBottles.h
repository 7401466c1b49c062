#pragma once

#include <optional>
#include <vector>

#include "battle/board/rules/core/PZGameBlockObstacle.h"

/// A rack of coloured bottles, one for each of its hits. A match beside it breaks a bottle of its own colour or
/// nothing; other blows break a random one.
class PZGameBlockObstacleSodaBottles : public PZGameBlockObstacle {
public:
    /// Picks the bottle that the next ability breaks and gives its place in the rack; none when the rack is empty.
    std::optional<int> GetTargetBottleForAbility();

    void Deserialize(const JsonObject& keys) override;
    BoardLook GetLook() const override;

private:
    bool OnObstacleDamage(const Hit& hit) override;
    std::optional<int> FindBottle(GemType color) const;
    std::optional<int> PickBottle() const;

    /// By place; `None` where the bottle is broken.
    std::vector<GemType> bottleColors;
    std::optional<int> targetBottleIndex;
};
