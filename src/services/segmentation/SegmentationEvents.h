#pragma once

#include "core/json/Json.h"

namespace Analytics {

/// Reports a step in fetching and applying the segmentation variables, such as "variables_updated".
void TrackSegmentationVarsEvent(std::string_view type, const JsonObject& parameters = {});

}  // namespace Analytics
