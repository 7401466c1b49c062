#pragma once

#include "engine/base/Completion.h"
#include "roster/rules/LevelUp.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Spends the used items on a wrestler, and blocks input until the server has answered. `raised` is done once he has
/// the experience. In the first-time flow it all happens on this device, and also heals him.
void LevelUpWrestler(const WrestlerPtr& wrestler, std::span<const LevelUp::XpItem> items, Completion raised);
