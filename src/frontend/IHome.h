#pragma once

#include "core/Neighbour.h"

/// The home screen, and the jumps that lead from it to the other places of the front end.
class IHome {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Whether it stands and has been filled.
    virtual bool IsPopulated() const { return true; }

    virtual void JumpToTournament() {}
    virtual void JumpToLeagueOfLastQuest() {}
    /// Goes to `SceneFlowManager::mDeepLinkJumpLocation` and clears it.
    virtual void StartDeepLinkJump() {}
    virtual bool IsJumping() const { return false; }
};
