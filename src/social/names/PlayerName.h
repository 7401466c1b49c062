#pragma once

#include <string>

#include "engine/base/Completion.h"

/// The name by which other players know this one. Factions, events and tournaments ask for it first.
namespace PlayerName {

/// Asks a player who has no name for one. `named` is done once the server has accepted it, and else dropped.
void Require(Completion named);
/// Asks the server for that name, and leaves the player without one if it refuses.
void Set(const std::string& name);

}  // namespace PlayerName
