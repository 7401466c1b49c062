#pragma once

#include "engine/routines/Routine.h"
#include "loot/rules/RewardEntry.h"
#include "ui/framework/screens/ScreenInfo.h"

/// Presents what the player has been given. A presentation goes on when the screen that started it closes.
namespace RewardPresentation {

/// Announces wrestlers and shards one after another, and opens the bags. A contract among the rewards begins at home,
/// so the player is led there at the end.
RoutineHandle Start(std::vector<RewardEntry> rewards);
/// Does the same for the "Rewards" of `info`, but first opens the popup that sums them up, and waits until it has
/// closed.
RoutineHandle StartWithPopup(std::string popupName, ScreenInfo info);

}  // namespace RewardPresentation
