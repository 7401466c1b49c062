#include "server/events/PlayerEvents.h"

#include "modes/events/rules/PlayerAction.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"
#include "server/battle/LevelState.h"
#include "server/frame/Call.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"

namespace {

struct StoredEvents {
    static constexpr std::string_view stateKey = "events";
    std::map<std::string, EventProgress> progress;

    void Describe(WireFields& f) { f("progress", progress); }
};

}  // namespace

PlayerEvents& PlayerEvents::Of(Call& call) {
    return call.Use<PlayerEvents>();
}

PlayerEvents::PlayerEvents(Call& call) : call(call), runningEvents(ListRunningEvents()) {}

EventProgress PlayerEvents::GetProgress(const RunningEvent& running) const {
    const auto& stored = call.State<StoredEvents>().progress;
    const auto found = stored.find(running.event->ID);
    if (found != stored.end() && found->second.start == running.start) return found->second;
    return EventProgress::Begin(running, call.State<LevelState>().currentLevel);
}

void PlayerEvents::Count(std::string_view condition, const std::vector<std::string>& types, int count) {
    const std::vector<std::string_view> views(types.begin(), types.end());
    Count({.condition = condition, .count = count, .types = views});
}

void PlayerEvents::CountWrestler(std::string_view condition, const WrestlerItem& wrestler, int count) {
    std::vector<std::string> types;
    for (const EraAndStableData* group : {wrestler.Form->GetClassData(), wrestler.Form->GetRarityData()}) {
        if (group) types.push_back("group:" + group->ID);
    }
    Count(condition, types, count);
}

void PlayerEvents::Count(const PlayerAction& action) {
    int finishedMissions = 0;
    for (const RunningEvent& running : runningEvents) {
        const RBEEventData& event = *running.event;
        EventProgress progress = GetProgress(running);
        const bool wasComplete = progress.IsComplete(event);
        if (!progress.Count(event, action)) continue;
        if (event.EventType == RBEEventType::Mission && !wasComplete && progress.IsComplete(event)) ++finishedMissions;
        call.State<StoredEvents>().progress[event.ID] = std::move(progress);
        changedEvents.insert(event.ID);
    }
    const bool isMission = action.condition == RBEPointMethodData::missionCondition;
    if (finishedMissions > 0 && !isMission) Count(RBEPointMethodData::missionCondition, {}, finishedMissions);
}

void PlayerEvents::Finish() {
    EventProgressChangedMessage changed;
    for (const RunningEvent& running : runningEvents) {
        if (changedEvents.contains(running.event->ID))
            changed.progress.push_back(GetProgress(running).ToRecord(*running.event));
    }
    if (!changed.progress.empty()) call.Send(changed);
}
