#include "tutorial/TutorialEvents.h"

#include "core/time/ServerClock.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/TechnicalEvents.h"

void Analytics::TrackFteFlow(const TutorialStep& completed) {
    const Ref<GRAnalyticsManager> analytics = GRAnalyticsManager::Instance();
    GRPlayerData& player = GRPlayerData::Current();
    const auto duration = static_cast<int64_t>(player.GetTimeSinceLastFTEComplete());
    analytics->TrackEvent(fmt::format("funnel.ftue.{}.{}", completed.index, completed.id),
                          {{"duration", std::max<int64_t>(duration, 0)},
                           {"tutorial_type", completed.indexInBlock == 0 ? "tutorial" : completed.blockId},
                           {"description", completed.id},
                           {"step_number", completed.index},
                           {"is_final", completed.isFinal}},
                          "funnel.ftue");
    if (completed.index == 0) {
        const int64_t loading = QZUtils::EpochTime() - GetInitialLoadStart();
        analytics->TrackEvent("initial_load_time", {{"duration", loading}});
    }
    player.SetTimeForFTE();
}
