#pragma once

#include <vector>

struct EventStanding;

/// Fills the leaderboards of events, for a look at a full one before many have played. The developers' menu switches it
/// on.
struct PlaceholderStandings {
    static constexpr size_t boardSize = 20;

    bool isOn = false;

    /// Adds players with names of random letters, and gives the first twenty lines random scores.
    void FillUp(std::vector<EventStanding>& standings) const;
};
