#pragma once

#include "ui/framework/screens/ScreenInfo.h"

/// Gives the samples of the book's screens a player who is in the middle of the story.
ScreenInfo MakeCompendiumSample();
