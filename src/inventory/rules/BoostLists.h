#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/util/PlayerType.h"

class BoostData;
class BuffData;
class WrestlerItem;

/// One line of a list of active buffs.
struct Boost {
    std::string IconName;
    std::string BoostBenefit;
    /// The stars to show; 0 for none.
    int Rarity = 0;
};

/// What gear gives is part of the stats already, and has no line.
std::vector<Boost> GetBoostLines(std::span<const BuffData> buffs, PlayerType side);

/// One section of the roster's list of boosts, with the wrestlers who gain from them.
struct BoostGroup {
    std::string Title;
    std::vector<const BoostData*> Boosts;
    std::vector<std::shared_ptr<WrestlerItem>> Characters;
};
