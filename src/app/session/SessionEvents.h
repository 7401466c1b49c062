#pragma once

#include <string_view>

#include "core/time/DateTime.h"

namespace Analytics {

/// Marks a phase on the way into a level, with the time since the last such mark.
void TrackLevelLoad(std::string_view location);
/// Reports a play session that is over, because the player has stayed away for long.
void TrackSessionEnds(DateTime start, DateTime end, bool crashed);

}  // namespace Analytics
