#pragma once

#include "net/protocol/Message.h"

// The live events, achievements and missions. The server says which run, and keeps every score.

/// The player's progress in one event.
struct EventProgressRecord {
    std::string eventID;
    std::string segment;
    int score = 0;
    /// 0 without a leaderboard.
    int rank = 0;
    int leaderboardSize = 0;
    /// How often each point method of the event has counted.
    std::map<std::string, int> eventPoints;
    /// The same for the bonus objectives that run now.
    std::map<std::string, int> bonusPoints;
    /// How often each bonus objective has been completed.
    std::map<std::string, int> bonusCompletions;
    /// The numbers of the milestones whose rewards wait.
    std::vector<int> claimableMilestones;

    void Describe(WireFields& f) {
        f("eventID", eventID);
        f("segment", segment);
        f("score", score);
        f("rank", rank);
        f("lb_size", leaderboardSize);
        f("event_points", eventPoints);
        f("bonus_points", bonusPoints);
        f("bonus_completions", bonusCompletions);
        f("claimable_milestones", claimableMilestones);
    }
};

/// Carries the events whose progress a request has changed.
struct EventProgressChangedMessage {
    static constexpr MessageType type = "3412";
    std::vector<EventProgressRecord> progress;

    void Describe(WireFields& f) { f.Rest("progress", progress); }
};
