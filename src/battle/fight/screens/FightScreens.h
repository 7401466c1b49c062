#pragma once

#include "ui/framework/screens/ScreenInfo.h"

// What the screens of a fight share.
namespace FightScreens {

/// The sample of a screen that needs a player and a pending fight of three against three.
ScreenInfo MakeSample();

}  // namespace FightScreens
