#pragma once

#include <vector>

#include "loot/rules/RewardEntry.h"

class GachaWeightTable;

/// Something that a pull can give, with its chance from 0 to 1.
struct DropChance {
    RewardEntry reward;
    double chance = 0;
};

namespace DropOdds {

/// The chances of one pull, which add up to 1: first the table's own items, and then those of its pools. An item that
/// stands in the table several times, or in several of its pools, is listed each time.
std::vector<DropChance> OfPull(const GachaWeightTable& table);

}  // namespace DropOdds
