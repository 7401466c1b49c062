#include "modes/events/EventSamples.h"

#include "core/time/ServerClock.h"
#include "modes/events/RBEManager.h"
#include "profile/SamplePlayer.h"

namespace {

constexpr int missionsADay = 5;

EventProgressRecord MakeSampleProgress(const RBEEventData& event, int count) {
    EventProgressRecord record{.eventID = event.ID, .rank = 12, .leaderboardSize = 31};
    for (const RBEPointMethodData* method : event.PointMethodGroup->MethodEntries) {
        record.eventPoints[method->ID] = count;
        record.score += method->GetScore(count);
    }
    const RBESegmentEntry& segment = event.SegmentData->SegmentEntries.front();
    record.segment = segment.SegmentID;
    if (segment.BonusMethod) record.bonusPoints[segment.BonusMethod->MethodEntries.front()->ID] = 48;
    const RBEMilestoneEntry* reached =
        segment.MilestoneReward ? segment.MilestoneReward->GetCurrentMilestoneEntry(record.score) : nullptr;
    if (reached) record.claimableMilestones = {reached->MilestoneNumID};
    return record;
}

}  // namespace

RBEEventPtr MakeSampleEvent() {
    MakeSamplePlayer();
    GameFeatureManager::Instance()->Initialize();
    RulesBasedEventsMessage events;
    std::vector<EventProgressRecord> progress;
    int missions = 0;
    for (const RBEEventData* event : RBEEventDataManager::Instance().GetDatabase()) {
        if (event->EventType == RBEEventType::Mission && ++missions > missionsADay) continue;
        JsonObject& row = events.events.emplace_back(event->columns);
        row["EndTime"] = QZUtils::ToIsoText(QZUtils::ServerTimeUtc() + std::chrono::hours(51));
        progress.push_back(MakeSampleProgress(*event, 2 + static_cast<int>(progress.size()) % 4));
    }
    const Ref<RBEManager> manager = RBEManager::Instance();
    manager->ParseRBEEvents(events);
    manager->ParseRBEProgress(progress);
    return manager->FindEvent("Event_Pancakes");
}
