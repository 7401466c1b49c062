#pragma once

#include "engine/base/Hold.h"

/// Music and effects sound as if through a wall while this is held. The cutoffs are in hertz.
Hold MuffleSound(float musicCutoff, float effectsCutoff);
