#pragma once

#include <vector>

#include "ui/framework/screens/ScreenInfo.h"

class RewardEntry;

/// The screen that reveals the shards which a player keeps from a lost level, one wrestler after the other.
namespace ShardCapture {

inline constexpr char screenName[] = "battle_shardcapture";

ScreenInfo MakeInfo(const std::vector<RewardEntry>& shards);

}  // namespace ShardCapture
