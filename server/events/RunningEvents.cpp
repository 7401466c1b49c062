#include "server/events/RunningEvents.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"

namespace {

constexpr int missionsADay = 5;

bool CountsMissions(const RBEEventData& event) {
    const auto& methods = event.PointMethodGroup->MethodEntries;
    return !methods.empty() && methods.front()->CompletionCondition == RBEPointMethodData::missionCondition;
}

/// A mission without an end stays. The pool is the same until the day is over.
bool IsInPool(const RBEEventData& event, int64_t dayStart) {
    if (event.EventType != RBEEventType::Mission || !event.IsActive || !event.PointMethodGroup) return false;
    if (event.EndTime == zeroDateTime) return QZUtils::EpochTime(event.StartTime) <= dayStart;
    return RBEEventDataManager::GetRun(event, dayStart).IsLiveAt(dayStart);
}

/// The missions of the day that begins then: the next five of the table, and from its end on to its beginning.
std::vector<const RBEEventData*> ListMissions(int64_t dayStart) {
    std::vector<const RBEEventData*> pool;
    std::vector<const RBEEventData*> missions;
    for (const RBEEventData* event : RBEEventDataManager::Instance().GetDatabase()) {
        if (IsInPool(*event, dayStart)) (CountsMissions(*event) ? missions : pool).push_back(event);
    }
    const size_t count = std::min<size_t>(missionsADay, pool.size());
    for (size_t i = 0; i < count; ++i) missions.push_back(pool[(dayStart / secondsADay * count + i) % pool.size()]);
    return missions;
}

}  // namespace

int64_t GetMissionDayStart() {
    const int64_t reset = int64_t{60} * 60 * MiscParams::DailyMissionResetTimeInUTC();
    return (QZUtils::EpochTime() - reset) / secondsADay * secondsADay + reset;
}

std::vector<RunningEvent> ListRunningEvents() {
    const int64_t now = QZUtils::EpochTime();
    std::vector<RunningEvent> running;
    for (const RBEEventData* event : RBEEventDataManager::Instance().GetDatabase()) {
        const auto run = RBEEventDataManager::GetRun(*event);
        if (event->EventType != RBEEventType::Mission && event->IsActive && run.IsLiveAt(now))
            running.push_back({event, QZUtils::EpochTime(run.start), QZUtils::EpochTime(run.end)});
    }
    const int64_t start = GetMissionDayStart();
    for (const RBEEventData* mission : ListMissions(start))
        running.push_back({mission, start, start + secondsADay - 1});
    return running;
}
