#pragma once

#include "modes/events/rules/RBEUser.h"

/// A mission or achievement as its list shows it: how far the player is from the milestone that matters now.
class MissionTileCell {
public:
    RBEEventPtr Event;
    /// Null until the server has told the player's progress.
    RBEUserPtr Progress;
    /// The milestone that is shown: the one that waits to be claimed, else the next one, else the last. Null for an
    /// event without milestones.
    const RBEMilestoneEntry* MSEntry = nullptr;
    /// Null while nothing waits.
    const RBEMilestoneEntry* MSClaimableEntry = nullptr;
    /// It gives the texts and the way to go; null for an event without point methods.
    const RBEPointMethodData* PointMethod = nullptr;
    int point = 0;
    int target = 0;

    MissionTileCell(RBEEventPtr event, RBEUserPtr progress);

    bool IsClaimable() const { return MSClaimableEntry != nullptr; }
    /// Nothing is left to do or to claim.
    bool IsComplete() const { return point >= target && !IsClaimable(); }
    /// What there is to do. A text may name the `<target>`.
    std::string GetDescription() const;
    int GetTotalMilestoneCount() const;
    int GetReachedMilestoneCount() const;

    // The first-time flow lets its missions look as its story needs them.

    void SetForceClaimableFlag();
    void SetForceClaimedFlag() { point = target; }
    void SetForceNotCompleteFlag() { point = 0; }

private:
    const RBEMilestoneData* GetMSData() const;
};
