#include "services/segmentation/SegmentationEvents.h"

#include <fmt/ranges.h>

#include "core/platform/Platform.h"
#include "engine/scene/World.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "services/segmentation/QelSegmentationManager.h"
#include "ui/framework/screens/ITutorial.h"

void Analytics::TrackSegmentationVarsEvent(std::string_view type, const JsonObject& parameters) {
    const Clock& clock = World::GetClock();
    JsonObject event{
        {"type", type}, {"seconds_since_startup", clock.GetRealTime()}, {"frame_number", clock.GetFrame()}};
    for (const auto& [key, value] : parameters) event[key] = value;
    GRAnalyticsManager::Instance()->TrackEvent("segmentvars", std::move(event));
}

void Analytics::TriggerInterstitialForRemoteVars(std::string name, JsonObject parameters) {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return;
    QelSegmentationManager::Instance().TrackCustomEvent({std::move(name), std::move(parameters), 0, ""});
}

void Analytics::SendRemoteVarsSegmentDataTrack() {
    JsonObject parameters{{"device_token", Platform::GetDeviceToken()}};
    int number = 0;
    for (const auto& [variable, offerIds] : GameSegmentationManager::Instance().Offers) {
        ++number;
        parameters[fmt::format("offer_segment_{}", number)] = fmt::format("{}", fmt::join(offerIds, ","));
        parameters[fmt::format("variable_{}", number)] = variable;
    }
    QelSegmentationManager::Instance().TrackCustomEvent({"offer_segments", std::move(parameters), 0, ""});
}
