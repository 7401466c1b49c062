#pragma once

struct FightSetup;

/// Reads the fight that the screens have put into `PlayerInfoScript::StateData`.
namespace PendingFight {

/// The first wave is the one that the player was shown; the quest makes the others.
FightSetup MakeSetup();

}  // namespace PendingFight
