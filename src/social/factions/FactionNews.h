#pragma once

#include "engine/routines/Routine.h"
#include "net/protocol/FactionRecords.h"

/// What the player hears and sees when his place among the factions has changed.
namespace FactionNews {

/// Tells what others have decided about him. Whoever was kicked during a fight hears of it once he is back.
Routine TellDecision(MembershipDecidedMessage message);
/// From the screens of a faction to those for players without one, or the other way. Anywhere else he stays.
Routine FollowMembership();

}  // namespace FactionNews
