#pragma once

#include <string_view>

#include "core/json/Json.h"

struct AllianceData;

namespace Analytics {

/// Reports what has happened to the player in a faction: his own, unless another is given. Without any it does nothing.
void TrackAllianceDataV2(std::string_view type, JsonObject extra = {}, const AllianceData* faction = nullptr);

/// Keeps the user properties that tell of the player's faction and of his role there.
void SetFactionProperties();

}  // namespace Analytics
