#pragma once

#include "core/json/Json.h"

namespace Analytics {

/// Reports a step in fetching and applying the segmentation variables, such as "variables_updated".
void TrackSegmentationVarsEvent(std::string_view type, const JsonObject& parameters = {});

/// Tells the segmentation service of a moment at which it may show an advert. The first-time flow has none.
void TriggerInterstitialForRemoteVars(std::string name, JsonObject parameters = {});

/// Reports to the segmentation service which offers the player's segment gets, and from which variables.
void SendRemoteVarsSegmentDataTrack();

}  // namespace Analytics
