#pragma once

#include <string_view>

#include "core/Neighbour.h"

/// The jumps that lead from the home screen to the other places of the front end.
class IDeepLinkJumps {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    // Each of these starts its jump.
    virtual void JumpToTournament() {}
    virtual void JumpToLeagueOfLastQuest() {}
    virtual void JumpToPvELeague(std::string_view /*leagueId*/, std::string_view /*questId*/, bool /*openPrepScreen*/) {
    }
    /// Goes to `SceneFlowManager::mDeepLinkJumpLocation`, if that is set, and clears it.
    virtual void StartDeepLinkJump(bool /*behindDarkPanel*/) {}
    virtual bool IsJumping() const { return false; }
};
