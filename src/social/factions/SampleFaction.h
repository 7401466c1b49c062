#pragma once

#include "social/factions/rules/AllianceData.h"
#include "ui/framework/screens/ScreenInfo.h"

/// Gives the sample of a screen a faction without a server. The player leads it, most roles are taken, and three want
/// to join. Returns the faction.
AlliancePtr MakeSampleFaction();
/// The same for the `SCREEN` line of a screen, whose parameter "faction" it becomes.
ScreenInfo MakeFactionSample();
