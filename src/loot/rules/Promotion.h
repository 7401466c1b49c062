#pragma once

#include "superstars/rules/IWrestlerOwner.h"

class WrestlerData;

/// What a promotion does to a wrestler. The server applies it, and the popup previews it.
namespace Promotion {

/// Returns the form of the next rarity, or null if the wrestler can rise no further.
const WrestlerData* GetNextForm(const WrestlerItem& wrestler);
/// Gives the wrestler that form and full health. He keeps all else, also his moves' levels and his loadout.
void Apply(WrestlerItem& wrestler, const WrestlerData& next);
/// Returns a promoted copy, or null.
WrestlerPtr Preview(const WrestlerItem& wrestler);

}  // namespace Promotion
