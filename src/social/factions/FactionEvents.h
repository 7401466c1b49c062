#pragma once

#include <string_view>

#include "core/json/Json.h"

struct AllianceData;

namespace Analytics {

/// Reports what the player has done in a faction: his own, unless another is given. Without any it does nothing.
void TrackAllianceDataV2(std::string_view type, JsonObject extra = {}, const AllianceData* faction = nullptr);

}  // namespace Analytics
