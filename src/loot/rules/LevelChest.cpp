/*
 * Derives both key distances from one parameter and holds them above zero.
 */
#include "loot/rules/LevelChest.h"

#include <algorithm>

#include "core/params/MiscParams.h"

int LevelChest::GetLevelsPerKey() {
    return std::max(MiscParams::LevelChestReach(), 1);
}

int LevelChest::GetStarsPerKey() {
    return 2 * GetLevelsPerKey();
}
