#include "tutorial/TutorialEvents.h"

#include "core/time/ServerClock.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/TechnicalEvents.h"

namespace {

/// A user property: when the step before was completed, in Unix seconds.
constexpr char lastStepTime[] = "last_tutorial_step";

}  // namespace

void Analytics::TrackFteFlow(const TutorialStep& completed) {
    const Ref<GRAnalyticsManager> analytics = GRAnalyticsManager::Instance();
    const int64_t now = QZUtils::EpochTime();
    const JsonValue before = analytics->GetProperty(lastStepTime);
    const int64_t start = before.is_int64() ? before.as_int64() : GetInitialLoadStart();
    analytics->TrackEvent(fmt::format("funnel.ftue.{}.{}", completed.index, completed.id),
                          {{"duration", std::max<int64_t>(now - start, 0)},
                           {"tutorial_type", completed.indexInBlock == 0 ? "tutorial" : completed.blockId},
                           {"description", completed.id},
                           {"step_number", completed.index},
                           {"is_final", completed.isFinal}},
                          "funnel.ftue");
    if (completed.index == 0) analytics->TrackEvent("initial_load_time", {{"duration", now - GetInitialLoadStart()}});
    analytics->SetProperty(lastStepTime, now);
}
