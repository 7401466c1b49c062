#pragma once

#include <string>

#include "engine/routines/Routine.h"

/// What the player hears and sees when his place among the factions has changed.
namespace FactionNews {

/// Whoever was kicked during a fight hears of it once he is back.
Routine TellOfKick(std::string factionName);
/// From the screens of a faction to those for players without one, or the other way. Anywhere else he stays.
Routine FollowMembership();

}  // namespace FactionNews
