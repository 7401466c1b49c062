#pragma once

#include "social/feud/FactionFeudManager.h"

/// Gives the sample of a screen a faction whose feud has come that far, without a server. There is also a brawl that
/// is over. In `Active`, the player has not joined yet; in `Brawling`, he fights a member of the other team.
void MakeSampleFeud(FactionFeudManager::State state);
