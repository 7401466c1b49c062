#pragma once

#include <span>
#include <vector>

#include "superstars/rules/IWrestlerOwner.h"

/// The team with which the player attacked last, as it can attack now. Whoever has gone, is entered elsewhere or stands
/// in it twice is replaced by the first of the roster who is free. The injured stay, since they can be healed. Gaps
/// close.
std::vector<WrestlerPtr> RenewAttackLineUp(std::span<const WrestlerPtr> lineUp, const IWrestlerOwner& owner);
