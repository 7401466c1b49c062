#include "services/segmentation/SegmentationEvents.h"

#include "engine/scene/World.h"
#include "services/analytics/GRAnalyticsManager.h"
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
