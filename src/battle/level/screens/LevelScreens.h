#pragma once

#include "ui/framework/screens/ScreenInfo.h"

class LevelData;
class RewardEntry;
class WrestlerItem;

// What the screens around a level share.
namespace LevelScreens {

/// Returns null while no level is pending or running.
const LevelData* GetPendingLevel();
bool IsBlocked(const LevelData& level, const WrestlerItem& wrestler);
/// Whether losing the running level costs a heart.
bool IsHeartAtStake();
/// What the player has collected in the running level and a loss would take away, with one entry for each item.
std::vector<RewardEntry> GetDropsAtStake();
/// The sample of a screen that needs only a player and a pending level.
ScreenInfo MakeSample();

}  // namespace LevelScreens
