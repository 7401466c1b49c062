#include "server/events/PlayerEvents.h"

#include "modes/events/rules/PlayerAction.h"
#include "modes/events/tables/RBEBoardData.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"
#include "server/battle/LevelState.h"
#include "server/events/EventRivals.h"
#include "server/frame/Call.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"

namespace {

struct StoredEvents {
    static constexpr std::string_view stateKey = "events";
    std::map<std::string, EventProgress> progress;

    void Describe(WireFields& f) { f("progress", progress); }
};

/// What the best rival reaches in an event that has a leaderboard only.
constexpr int pointsWithoutMilestones = 1000;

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
    if (isPaying) return;
    int finishedMissions = 0;
    for (const RunningEvent& running : runningEvents) {
        const RBEEventData& event = *running.event;
        EventProgress progress = GetProgress(running);
        const bool wasComplete = progress.IsComplete(event);
        if (!progress.Count(event, action)) continue;
        if (event.EventType == RBEEventType::Mission && !wasComplete && progress.IsComplete(event)) ++finishedMissions;
        Store(running, std::move(progress));
    }
    const bool isMission = action.condition == RBEPointMethodData::missionCondition;
    if (finishedMissions > 0 && !isMission) Count(RBEPointMethodData::missionCondition, {}, finishedMissions);
}

void PlayerEvents::Store(const RunningEvent& running, EventProgress progress) {
    call.State<StoredEvents>().progress[running.event->ID] = std::move(progress);
    changedEvents.insert(running.event->ID);
}

const RunningEvent& PlayerEvents::RequireRunning(std::string_view eventId) const {
    for (const RunningEvent& running : runningEvents) {
        if (running.event->ID == eventId) return running;
    }
    Refuse(ErrorCode::UnknownId);
}

EventProgressRecord PlayerEvents::DescribeProgress(const RunningEvent& running) const {
    EventProgressRecord record = GetProgress(running).ToRecord(*running.event);
    const std::vector<EventStanding> standings = ListStandings(running);
    const auto own = std::ranges::find(standings, call.playerId, &EventStanding::userId);
    record.leaderboardSize = static_cast<int>(standings.size());
    if (own != standings.end() && record.score > 0) record.rank = static_cast<int>(own - standings.begin()) + 1;
    return record;
}

void PlayerEvents::ClaimMilestone(const RunningEvent& running) {
    EventProgress progress = GetProgress(running);
    const std::vector<const RBEMilestoneEntry*> claimable = progress.ListClaimable(*running.event);
    if (claimable.empty()) Refuse(ErrorCode::NotNow);
    progress.claimedMilestones.push_back(claimable.front()->MilestoneNumID);
    Store(running, std::move(progress));
    isPaying = true;
    for (const RewardEntry& reward : claimable.front()->RewardEntries) StoredPlayer::Of(call).Grant(reward);
    isPaying = false;
}

std::vector<EventStanding> PlayerEvents::ListStandings(const RunningEvent& running) const {
    const EventProgress progress = GetProgress(running);
    const RBESegmentData* segments = running.event->SegmentData;
    if (!segments || !segments->GetSegment(progress.segment).LeaderboardReward) return {};
    const RBEMilestoneData* milestones = progress.GetMilestones(*running.event);
    const int topPoints = milestones ? milestones->MilestoneEntries.back().MilestonePoint : pointsWithoutMilestones;
    std::vector<EventStanding> standings = ListRivals(running, topPoints);
    standings.insert(standings.begin(), {call.playerId, call.playerId, progress.GetScore()});
    std::ranges::stable_sort(standings, std::greater(), &EventStanding::score);
    return standings;
}

void PlayerEvents::Finish() {
    EventProgressChangedMessage changed;
    for (const RunningEvent& running : runningEvents) {
        if (changedEvents.contains(running.event->ID)) changed.progress.push_back(DescribeProgress(running));
    }
    if (!changed.progress.empty()) call.Send(changed);
}
