#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/util/NamedEnum.h"

NAMED_ENUM(BasicDropItem, None, Rocket, Bomb, Magnet);

/// The power gems that come with one purchase of extra moves.
struct BuyMoveBonusEntry {
    /// In the order in which the kinds were first added.
    std::vector<std::pair<BasicDropItem, int>> CumulativeDropItems;

    void AccumulateItem(BasicDropItem item, int amount);
    /// As the board's powers read it: "Power_ClearVertical:2,Power_ClearArea:1".
    std::string ToString() const;
};
