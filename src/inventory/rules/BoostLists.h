#pragma once

#include <memory>
#include <string>
#include <vector>

class BoostData;
class WrestlerItem;

/// One line of a list of active buffs.
struct Boost {
    std::string IconName;
    std::string BoostBenefit;
    /// The stars to show; 0 for none.
    int Rarity = 0;
};

/// One section of the roster's list of boosts, with the wrestlers who gain from them.
struct BoostGroup {
    std::string Title;
    std::vector<const BoostData*> Boosts;
    std::vector<std::shared_ptr<WrestlerItem>> Characters;
};
