#pragma once

#include "engine/sound/Samples.h"

struct Recipe;

/// Plays a recipe into samples, the same ones every time. May run on any thread.
Samples Synthesise(const Recipe& recipe);
