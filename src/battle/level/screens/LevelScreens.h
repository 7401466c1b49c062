#pragma once

#include <span>

#include "ui/framework/screens/ScreenInfo.h"

class LevelData;
class RewardEntry;
class WrestlerData;
class WrestlerItem;
enum class GemType;

// What the screens around a level share.
namespace LevelScreens {

/// Returns null while no level is pending or running.
const LevelData* GetPendingLevel();
bool IsBlocked(const LevelData& level, const WrestlerItem& wrestler);
/// Whether pieces of one of these colours charge the superstar's power. Without colours it is not known, and true.
bool CanCharge(const WrestlerData& form, std::span<const GemType> colors);
/// Whether losing the running level costs a heart.
bool IsHeartAtStake();
/// What the player has collected in the running level and a loss would take away, with one entry for each item.
std::vector<RewardEntry> GetDropsAtStake();
/// The sample of a screen that needs only a player and a pending level.
ScreenInfo MakeSample();

}  // namespace LevelScreens
