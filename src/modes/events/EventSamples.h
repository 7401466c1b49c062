#pragma once

#include "modes/events/rules/RBEUser.h"

/// Gives the sample of a screen a player and all events, missions and achievements of the table, without a server.
/// Returns the pancake event, in which a reward waits.
RBEEventPtr MakeSampleEvent();
