#pragma once

#include <span>
#include <vector>

#include "superstars/rules/IWrestlerOwner.h"

// Whom "Best team" takes first, on every screen that offers it.
namespace BestWrestlers {

/// The share of his talent by which a wrestler is worth more against a class that his beats, and less against one that
/// beats his.
constexpr float classWeight = 0.2f;

/// Orders them by their talent, the health that they have left and their class. The injured come last.
std::vector<WrestlerPtr> Sort(std::span<const WrestlerPtr> roster, std::span<const WrestlerPtr> opponents = {});

}  // namespace BestWrestlers
