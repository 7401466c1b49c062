#pragma once

#include <vector>

#include "ui/framework/screens/ScreenInfo.h"

class RewardEntry;

/// The screen that reveals the shards which a player keeps from a lost level, one wrestler after the other.
namespace ShardCapture {

ScreenInfo MakeInfo(const std::vector<RewardEntry>& shards);

}  // namespace ShardCapture
