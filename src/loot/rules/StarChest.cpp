/*
 * Reads the chest's price and keeps it at 1 or more.
 */
#include "loot/rules/StarChest.h"

#include <algorithm>

#include "core/params/MiscParams.h"

int StarChest::GetPrice() {
    return std::max(MiscParams::StarChestOpenCount(), 1);
}
