#pragma once

#include "net/protocol/EventRecords.h"
#include "server/events/RunningEvents.h"

class RBEMilestoneData;
struct Deed;
struct RBEMilestoneEntry;

/// A player's score in one run of an event. It is stored from his first point on.
struct EventProgress {
    int64_t start = 0;
    int64_t end = 0;
    std::string segment;
    /// How often each point method of the event has counted.
    std::map<std::string, int> counts;
    /// The same for the bonus objectives that run now.
    std::map<std::string, int> bonusCounts;
    std::map<std::string, int> bonusCompletions;
    std::vector<int> claimedMilestones;
    /// In an event of factions, what he has scored for each.
    std::map<std::string, int> factionPoints;

    void Describe(WireFields& f) {
        f("start", start);
        f("end", end);
        f("segment", segment);
        f("counts", counts);
        f("bonusCounts", bonusCounts);
        f("bonusCompletions", bonusCompletions);
        f("claimedMilestones", claimedMilestones);
        f("factionPoints", factionPoints);
    }

    /// The progress of a player of that level who has no point yet.
    static EventProgress Begin(const RunningEvent& running, int playerLevel);

    /// Returns whether the deed counts for anything in the event.
    bool Count(const RBEEventData& event, const Deed& deed);
    /// The player's own score. In an event of factions, that of `GetFactionId` counts in its place.
    int GetScore() const;
    /// The faction whose prizes he shares: the one for which he has scored most, wherever he is now. It is empty for
    /// somebody who has scored for none.
    std::string GetFactionId() const;
    /// Null for an event without milestones.
    const RBEMilestoneData* GetMilestones(const RBEEventData& event) const;
    /// The milestones that the score reaches and the player has not claimed, in ascending order.
    std::vector<const RBEMilestoneEntry*> ListClaimable(const RBEEventData& event, int score) const;
    /// Whether the last milestone is reached.
    bool IsComplete(const RBEEventData& event) const;
    /// Without the milestones that wait.
    EventProgressRecord ToRecord(const std::string& eventId, int score) const;

private:
    bool CountBonuses(const RBEEventData& event, const Deed& deed);
};
