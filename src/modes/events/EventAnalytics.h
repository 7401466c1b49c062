#pragma once

#include "modes/events/rules/MissionTileCell.h"

// What the analytics hear of live events, achievements and missions.
namespace Analytics {

/// Reports each point method that has scored since `reportedScore`, and returns whether there was one.
bool TrackRBEProgress(const RBEUser& user, int reportedScore);
void TrackRBEReward(const RBEUser& user);
void TrackRBEOpen(const RBEUser& user);
/// Reports the mission as complete only when the progress has reached another milestone.
void TrackMissionProgress(const MissionTileCell& before, const MissionTileCell& now);
void TrackMissionClaimed(const MissionTileCell& cell);

}  // namespace Analytics
