#pragma once

#include "core/json/Json.h"

class LevelRun;
struct LevelEndedMessage;
struct LevelRewards;

/// What the report of a level's end says about the play, and what its answer means.
namespace LevelReport {

/// The counts in its two tallies are texts.
JsonObject GetPlayDetails(LevelRun& run);
/// Reads the rewards of the answer, with one entry for each item, without the heart that only comes back.
LevelRewards SortRewards(const LevelEndedMessage& answer);

}  // namespace LevelReport
