#pragma once

#include <span>
#include <string>

#include "core/json/Json.h"

class LevelRun;
struct LevelRewards;

/// What the report of a level's end says about the play, and what its answer means.
namespace LevelReport {

/// The counts in its two tallies are texts.
JsonObject GetPlayDetails(LevelRun& run);
/// Reads the rewards of the answer, with one entry for each item. The heart that a win gives back is left out, unless
/// the level took none.
LevelRewards SortRewards(std::span<const std::string> rewardTexts, bool areHeartsFree);

}  // namespace LevelReport
