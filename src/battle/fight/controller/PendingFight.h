#pragma once

struct FightSetup;

/// Reads the fight that the screens have put into the pending battle.
namespace PendingFight {

FightSetup MakeSetup();

}  // namespace PendingFight
