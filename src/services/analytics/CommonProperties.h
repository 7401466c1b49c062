#pragma once

#include "core/json/Json.h"

namespace Analytics {

/// What the main sink adds to every event: the build, the device, the player and the player's balances right now.
JsonObject GetCommonProps();

}  // namespace Analytics
