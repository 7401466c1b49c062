#pragma once

#include "modes/events/rules/MissionTileCell.h"

// What the analytics hear of live events, achievements and missions.
namespace Analytics {

/// Reports each point method that has scored since `reportedScore`, and returns whether there was one.
bool TrackRBEProgress(const RBEUser& user, int reportedScore);
void TrackRBEReward(const RBEUser& user);
void TrackRBEOpen(const RBEUser& user);
void TrackMissionProgress(const MissionTileCell& cell);
void TrackMissionClaimed(const MissionTileCell& cell);

}  // namespace Analytics
