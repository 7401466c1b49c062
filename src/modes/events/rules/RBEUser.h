#pragma once

#include <memory>

#include "modes/events/tables/RBEBoardData.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/events/tables/RBEPointMethodData.h"
#include "net/protocol/EventRecords.h"

/// An event that the server has listed. Screens may still show one that is over.
using RBEEventPtr = std::shared_ptr<const RBEEventData>;

/// A point method as it stands for a player in one event.
struct RBEPointMethodEntry {
    enum class Type { Primary, Bonus };

    const RBEPointMethodData* Data = nullptr;
    Type MethodType = Type::Primary;
    /// A bonus objective that has made way for another.
    bool Completed = false;
};

/// The player's progress in one event, as the server has last told it, or as the player has last seen it.
class RBEUser {
public:
    RBEEventPtr Event;
    EventProgressRecord Progress;
    /// By points, the fewest first.
    std::vector<const RBEMilestoneEntry*> ClaimableMilestones;

    RBEUser(RBEEventPtr event, EventProgressRecord progress);

    // Null where the event has no such thing.

    const RBESegmentEntry* GetSegment() const;
    const RBEMilestoneData* GetMilestones() const;
    const RBEMilestoneEntry* GetNextClaimable() const {
        return ClaimableMilestones.empty() ? nullptr : ClaimableMilestones.front();
    }
    const RBEMilestoneEntry* GetLastClaimed() const;
    /// Whether the rewards of all milestones have been claimed.
    bool HasAllRewards() const;

    /// How many actions of a method of the event have counted.
    int GetActionCount(std::string_view methodId) const;
    /// How many of the method's actions count towards its next completion.
    int GetCompletionCountProgress(const RBEPointMethodEntry& entry) const;
    /// The points that the method has brought so far.
    int GetProgressPoint(const RBEPointMethodEntry& entry) const;
    /// How often a bonus objective has been completed.
    int GetCompletedCount(std::string_view methodId) const;
    /// The running bonus objectives, the methods of the event, and the bonus objectives that are over.
    std::vector<RBEPointMethodEntry> GetAllMethodList() const;

private:
    /// In an event of factions, whoever has scored nothing gets nothing of what the others reach.
    bool SharesRewards() const;
};

using RBEUserPtr = std::shared_ptr<const RBEUser>;
