#pragma once

#include "engine/base/EnumNames.h"

/// Why the roster screen is open. Its parameter "Mode" holds the name.
enum class RosterMenuMode {
    Inventory,
    WrestlerSelect,
    PVP_DefenseSelect,
    PVP_OffenseSelect,
    FightCard,
    FactionFeud,
    Boosted
};
ENUM_NAMES(RosterMenuMode, Inventory, WrestlerSelect, PVP_DefenseSelect, PVP_OffenseSelect, FightCard, FactionFeud,
           Boosted);
