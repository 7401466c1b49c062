#pragma once

#include "engine/base/Event.h"

/// The system's warning that memory is running out, for whoever can give some back: `WorldService<LowMemory>()`.
struct LowMemory {
    Event<> reported;
};
