#include "server/events/PlayerEvents.h"

#include "core/time/ServerClock.h"
#include "modes/events/tables/RBEBoardData.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"
#include "server/battle/LevelState.h"
#include "server/events/EventRivals.h"
#include "server/events/FactionEvents.h"
#include "server/events/MissionBoard.h"
#include "server/frame/Call.h"
#include "server/frame/Deeds.h"
#include "server/mail/Mailbox.h"
#include "server/profile/StoredPlayer.h"

namespace {

struct StoredEvents {
    static constexpr std::string_view stateKey = "events";
    std::map<std::string, EventProgress> progress;

    void Describe(WireFields& f) { f("progress", progress); }
};

/// What the best rival reaches in an event.
int GetTopPoints(const RunningEvent& running, const EventProgress& progress) {
    constexpr int pointsWithoutMilestones = 1000;
    const RBEMilestoneData* milestones = progress.GetMilestones(*running.event);
    const RBEMilestoneEntry* last =
        milestones ? milestones->GetPreviousMilestoneEntry(std::numeric_limits<int>::max()) : nullptr;
    return last ? last->MilestonePoint : pointsWithoutMilestones;
}

bool IsForFactions(const RunningEvent& running) {
    return running.event->EventType == RBEEventType::Faction;
}

/// The faction in which the player scores now. It is empty in an event without factions.
std::string FindFactionId(Call& call, const RunningEvent& running) {
    return IsForFactions(running) ? FactionEvents::FindFactionId(call) : "";
}

}  // namespace

PlayerEvents& PlayerEvents::Of(Call& call) {
    return call.Use<PlayerEvents>();
}

PlayerEvents::PlayerEvents(Call& call) : call(call), runningEvents(ListRunningEvents()) {
    SettleEndedRuns();
}

// A run that is over pays by mail. The missions of a day share one letter.
void PlayerEvents::SettleEndedRuns() {
    std::map<int64_t, std::vector<RewardEntry>> missionRewards;
    std::erase_if(call.State<StoredEvents>().progress, [&](const auto& entry) {
        const EventProgress& progress = entry.second;
        if (progress.end >= QZUtils::EpochTime()) return false;
        const RBEEventData* event = RBEEventDataManager::Instance().GetData(entry.first, AllowNull);
        if (!event) return true;
        const RunningEvent run{event, progress.start, progress.end};
        std::vector<RewardEntry> rewards;
        for (const RBEMilestoneEntry* milestone : ListClaimable(run, progress))
            std::ranges::copy(milestone->RewardEntries, std::back_inserter(rewards));
        if (event->EventType == RBEEventType::Mission) {
            std::ranges::move(rewards, std::back_inserter(missionRewards[progress.start]));
        } else {
            PostEnd(run, progress, std::move(rewards));
        }
        return true;
    });
    for (const auto& [day, rewards] : missionRewards) {
        if (rewards.empty()) continue;
        Mailbox::Post(call, call.playerId,
                      {.id = fmt::format("missions-{}", day),
                       .subject = "!!MAIL_MISSIONS",
                       .body = "!!MAIL_MISSIONS_BODY",
                       .rewards = rewards});
    }
}

void PlayerEvents::PostEnd(const RunningEvent& run, const EventProgress& progress, std::vector<RewardEntry> unclaimed) {
    const std::string id = fmt::format("event-{}-{}", run.event->ID, run.start);
    if (!unclaimed.empty()) {
        Mailbox::Post(call, call.playerId,
                      {.id = id + "-milestones",
                       .subject = "!!MAIL_EVENT_MILESTONES",
                       .body = "!!MAIL_EVENT_MILESTONES_BODY",
                       .values = {{"event", run.event->EventName}},
                       .rewards = std::move(unclaimed),
                       .reason = {.notifyType = NotifyType::RBEMilestoneReward, .eventId = run.event->ID}});
    }
    const std::vector<EventStanding> standings = ListStandings(run, progress, progress.GetFactionId());
    const int rank = GetRank(standings);
    const RBESegmentData* segments = run.event->SegmentData;
    const RBELeaderboardData* board = segments ? segments->GetSegment(progress.segment).LeaderboardReward : nullptr;
    const auto* prize = board ? board->GetCurrentLeaderboardEntry(rank, static_cast<int>(standings.size())) : nullptr;
    if (!prize) return;
    Mailbox::Post(
        call, call.playerId,
        {.id = id + "-rank",
         .subject = "!!MAIL_EVENT_RANK",
         .body = "!!MAIL_EVENT_RANK_BODY",
         .values = {{"event", run.event->EventName}, {"rank", std::to_string(rank)}},
         .rewards = prize->RewardEntries,
         .reason = {.notifyType = NotifyType::RBELeaderboardReward, .myRank = rank, .eventId = run.event->ID}});
}

int PlayerEvents::GetRank(const std::vector<EventStanding>& standings) const {
    const auto own = std::ranges::find(standings, call.playerId, &EventStanding::userId);
    return own == standings.end() ? 0 : static_cast<int>(own - standings.begin()) + 1;
}

EventProgress PlayerEvents::GetProgress(const RunningEvent& running) const {
    const auto& stored = call.State<StoredEvents>().progress;
    const auto found = stored.find(running.event->ID);
    if (found != stored.end() && found->second.start == running.start) return found->second;
    return EventProgress::Begin(running, call.State<LevelState>().currentLevel);
}

int PlayerEvents::GetScore(const RunningEvent& running, const EventProgress& progress,
                           const std::string& factionId) const {
    if (!IsForFactions(running)) return progress.GetScore();
    return FactionEvents::GetScore(call, running, factionId, GetTopPoints(running, progress));
}

std::vector<const RBEMilestoneEntry*> PlayerEvents::ListClaimable(const RunningEvent& running,
                                                                  const EventProgress& progress) const {
    return progress.ListClaimable(*running.event, GetScore(running, progress, progress.GetFactionId()));
}

void PlayerEvents::Count(const Deed& deed) {
    if (Deeds::IsPayingOut(call)) return;
    MissionBoard::Count(call, deed);
    int finishedMissions = 0;
    for (const RunningEvent& running : runningEvents) {
        const RBEEventData& event = *running.event;
        const std::string factionId = FindFactionId(call, running);
        if (IsForFactions(running) && factionId.empty()) continue;
        // Whoever joins a faction sees its points at once.
        if (IsForFactions(running) && deed.condition == "factionJoin") changedEvents.insert(event.ID);
        EventProgress progress = GetProgress(running);
        const int scoreBefore = progress.GetScore();
        const bool wasComplete = progress.IsComplete(event);
        if (!progress.Count(event, deed)) continue;
        const int points = progress.GetScore() - scoreBefore;
        if (IsForFactions(running) && points > 0) {
            progress.factionPoints[factionId] += points;
            FactionEvents::AddPoints(call, running, factionId, points);
        }
        if (event.EventType == RBEEventType::Mission && !wasComplete && progress.IsComplete(event)) ++finishedMissions;
        Store(running, std::move(progress));
    }
    const bool isMission = deed.condition == RBEPointMethodData::missionCondition;
    if (finishedMissions > 0 && !isMission)
        Count({.condition = RBEPointMethodData::missionCondition, .count = finishedMissions});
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
    const EventProgress progress = GetProgress(running);
    const std::string factionId = FindFactionId(call, running);
    EventProgressRecord record = progress.ToRecord(running.event->ID, GetScore(running, progress, factionId));
    for (const RBEMilestoneEntry* milestone : ListClaimable(running, progress))
        record.claimableMilestones.push_back(milestone->MilestoneNumID);
    const std::vector<EventStanding> standings = ListStandings(running, progress, factionId);
    record.leaderboardSize = static_cast<int>(standings.size());
    if (record.score > 0) record.rank = GetRank(standings);
    return record;
}

void PlayerEvents::ClaimMilestone(const RunningEvent& running) {
    EventProgress progress = GetProgress(running);
    const auto claimable = ListClaimable(running, progress);
    if (claimable.empty()) Refuse(ErrorCode::NotNow);
    progress.claimedMilestones.push_back(claimable.front()->MilestoneNumID);
    Store(running, std::move(progress));
    const Hold payment = Deeds::PayOut(call);
    for (const RewardEntry& reward : claimable.front()->RewardEntries) StoredPlayer::Of(call).Grant(reward);
}

std::vector<EventStanding> PlayerEvents::ListStandings(const RunningEvent& running) const {
    return ListStandings(running, GetProgress(running), FindFactionId(call, running));
}

std::vector<EventStanding> PlayerEvents::ListStandings(const RunningEvent& running, const EventProgress& progress,
                                                       const std::string& factionId) const {
    const RBESegmentData* segments = running.event->SegmentData;
    if (!segments || !segments->GetSegment(progress.segment).LeaderboardReward) return {};
    const int topPoints = GetTopPoints(running, progress);
    if (IsForFactions(running)) return FactionEvents::ListStandings(call, running, factionId, topPoints);
    std::vector<EventStanding> standings = ListRivals(running, topPoints);
    const std::string& name = call.State<PlayerStanding>().name;
    standings.insert(standings.begin(), {name.empty() ? call.playerId : name, call.playerId, progress.GetScore()});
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
