#pragma once

#include "engine/base/Callback.h"
#include "engine/routines/Routine.h"

/// Takes a number evenly from `from` to `to` in real time and hands it to `apply` in each frame, `to` last.
/// For what has no `UITweener` of its own.
Routine Ramp(float from, float to, float seconds, Callback<float> apply);
