#pragma once

#include <string_view>

#include "superstars/tables/WrestlerStat.h"

class PlayerState;

/// The effects of badges, by the names that data gives them. Each says what a badge adds to one stat or colour.
namespace BadgeEffectScript {

struct Values {
    /// The colour that the badge is about, and its value.
    GemType effectType = GemType::None;
    float val = 0;
    // These say what is being worked out, and for whom. There may be nobody.
    WrestlerStat stat = WrestlerStat::None;
    GemType gemType = GemType::None;
    const PlayerState* currentPlayer = nullptr;
};

using Operation = float (*)(const Values&);

/// "StatFlat", "StatPercent", "GemWeight" or "ExtraEnergyPercent"; null for any other name.
Operation Find(std::string_view name);

}  // namespace BadgeEffectScript
