#pragma once

#include "server/events/EventProgress.h"

class Call;
class RewardEntry;

/// What a player has scored in the running events, achievements and missions. All `Deeds` count here, and the reply
/// then tells the new progress.
class PlayerEvents {
public:
    static PlayerEvents& Of(Call& call);
    explicit PlayerEvents(Call& call);

    const std::vector<RunningEvent>& GetRunning() const { return runningEvents; }
    /// It refuses with `UnknownId` when no such event runs.
    const RunningEvent& RequireRunning(std::string_view eventId) const;
    EventProgressRecord DescribeProgress(const RunningEvent& running) const;
    /// Grants the lowest milestone that waits. It refuses with `NotNow` when there is none.
    void ClaimMilestone(const RunningEvent& running);
    /// What the player is paid for earlier deeds counts for no event.
    void Count(const Deed& deed);
    /// The best first. It is empty for an event without a leaderboard.
    std::vector<EventStanding> ListStandings(const RunningEvent& running) const;

    /// The frame calls this after the handler.
    void Finish();

private:
    /// Without a point yet, it is not stored.
    EventProgress GetProgress(const RunningEvent& running) const;
    /// The player's own score, or in an event of factions that of `factionId`.
    int GetScore(const RunningEvent& running, const EventProgress& progress, const std::string& factionId) const;
    /// The milestones whose rewards wait. In an event of factions, those who have scored for one share what it reaches.
    std::vector<const RBEMilestoneEntry*> ListClaimable(const RunningEvent& running,
                                                        const EventProgress& progress) const;

    void SettleEndedRuns();
    void PostEnd(const RunningEvent& run, const EventProgress& progress, std::vector<RewardEntry> unclaimed);
    /// 0 for who is not among them.
    int GetRank(const std::vector<EventStanding>& standings) const;
    /// In an event of factions, his line is that of `factionId`.
    std::vector<EventStanding> ListStandings(const RunningEvent& running, const EventProgress& progress,
                                             const std::string& factionId) const;
    void Store(const RunningEvent& running, EventProgress progress);

    Call& call;
    std::vector<RunningEvent> runningEvents;
    std::set<std::string> changedEvents;
};
