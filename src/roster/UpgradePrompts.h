#pragma once

#include <string>

#include "engine/base/Callback.h"

class UnlockCondition;
enum class DisableWarningType;

/// What the screens that make a wrestler stronger tell a player who cannot go on yet.
namespace UpgradePrompts {

/// Calls back at once if the player can pay. Otherwise it offers the store, and calls back if that has helped.
void WhenAffordable(const std::string& currencyId, int cost, Callback<> pay);

/// Shows a warning that the player can switch off for good, and goes on if he agrees or has switched it off.
void Warn(DisableWarningType type, std::string title, std::string body, Callback<> goOn);

/// "Needs: Level 30", or "Locked" for a condition that names nothing a player could reach.
std::string DescribeNeed(const UnlockCondition& condition);

/// Writes "3 / 5" for paper, with the amount that is held in red while it is too little.
std::string FormatHeld(int held, int needed);

}  // namespace UpgradePrompts
