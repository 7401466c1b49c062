#pragma once

#include "modes/events/rules/RBEUser.h"

/// Gives the sample of a screen a player and the events, achievements and a day of missions from the table, without a
/// server. Returns the pancake event, in which a reward waits.
RBEEventPtr MakeSampleEvent();
