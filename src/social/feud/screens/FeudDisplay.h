#pragma once

#include "social/feud/FactionFeudManager.h"

/// What the hub of the feud shows. Up to the search, its front page shows how the team fills; the brawl has a page of
/// its own.
enum class FeudDisplay { PendingUnjoined, PendingJoined, PendingSearching, BrawlingNoOpp, BrawlingClaimedOpp, Ended };

FeudDisplay GetFeudDisplay(FactionFeudManager::State state, bool isJoined, bool isOppSelected);

/// How the hub gets from one display to another.
enum class FeudMove {
    /// It fills the same page again, and the tiles show by themselves what is new on them.
    Redraw,
    /// The old page leaves before the new one comes.
    ChangePage,
    Close,
};

FeudMove GetFeudMove(FeudDisplay shown, FeudDisplay next);

/// What the player has to be shown before the hub goes on, if anything.
std::optional<FactionFeudManager::Show> FindUnseenShow(const FactionFeudManager& feuds);

/// The first `count` factions. If that of the player stands below them, it takes the last place.
std::vector<FactionFeudLeaderboardEntryData> FindTopFactions(
    const std::vector<FactionFeudLeaderboardEntryData>& leaderboard, int ownRank, size_t count);
