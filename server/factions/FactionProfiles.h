#pragma once

#include "social/factions/rules/AllianceUserData.h"

class Call;

/// What factions show of players and of the cast.
namespace FactionProfiles {

/// Notes what the player of the call has and is now, but not that he is there.
void Refresh(Call& call, AllianceUserData& profile);
/// The profile as others see it. That of a cast member is made up from his row and the clock.
AllianceUserData Describe(Call& call, const AllianceUserData& profile);

}  // namespace FactionProfiles
