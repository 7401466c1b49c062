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
        f.Optional("segment", segment);
        f.Optional("score", score);
        f.Optional("rank", rank);
        f.Optional("lb_size", leaderboardSize);
        f.Optional("event_points", eventPoints);
        f.Optional("bonus_points", bonusPoints);
        f.Optional("bonus_completions", bonusCompletions);
        f.Optional("claimable_milestones", claimableMilestones);
    }
};

/// Carries the events whose progress a request has changed.
struct EventProgressChangedMessage {
    static constexpr MessageType type = "3412";
    std::vector<EventProgressRecord> progress;

    void Describe(WireFields& f) { f.Rest("progress", progress); }
};

/// The events, achievements and missions that run now: rows of their table, with the times of this run.
struct RulesBasedEventsMessage {
    static constexpr MessageType type = "3400";
    std::vector<JsonObject> events;

    void Describe(WireFields& f) { f.Rest("events", events); }
};

/// The same, when the missions have changed.
struct MissionsMessage : RulesBasedEventsMessage {
    static constexpr MessageType type = "3413";
};

struct GetRulesBasedEventsRequest {
    static constexpr std::string_view path = "gr_rules_events/get_active_events/";
    static constexpr bool isQuery = true;
    using Reply = RulesBasedEventsMessage;
};

/// One record for each of them, also where the player has no point yet.
struct RulesBasedEventsProgressMessage {
    static constexpr MessageType type = "3401";
    std::vector<EventProgressRecord> progress;

    void Describe(WireFields& f) { f.Rest("progress", progress); }
};

struct GetRulesBasedEventsProgressRequest {
    static constexpr std::string_view path = "gr_rules_events/get_progress/";
    static constexpr bool isQuery = true;
    using Reply = RulesBasedEventsProgressMessage;
};

struct GetRulesBasedEventProgressRequest {
    static constexpr std::string_view path = "gr_rules_events/get_event_progress/";
    static constexpr bool isQuery = true;
    std::string eventId;

    struct Reply {
        static constexpr MessageType type = "3404";
        std::string eventId;
        EventProgressRecord progress;

        void Describe(WireFields& f) {
            f("event_id", eventId);
            f("progress", progress);
        }
    };

    void Describe(WireFields& f) { f("event_id", eventId); }
};

/// A line of a leaderboard. In an event of factions it stands for a faction.
struct EventStanding {
    std::string name;
    std::string userId;
    int score = 0;
    // These are empty for a player who is in no faction.
    std::string allianceId;
    std::string allianceName;
    std::string allianceSymbol;

    void Describe(WireFields& f) {
        f("name", name);
        f("user_id", userId);
        f("score", score);
        f.Optional("alliance_id", allianceId);
        f.Optional("alliance_name", allianceName);
        f.Optional("alliance_symbol", allianceSymbol);
    }
};

struct GetRulesBasedEventLeaderboardRequest {
    static constexpr std::string_view path = "gr_rules_events/get_leaderboard/";
    static constexpr bool isQuery = true;
    std::string eventId;

    struct Board {
        std::string eventId;
        /// The best first.
        std::vector<EventStanding> standings;

        void Describe(WireFields& f) {
            f("eventID", eventId);
            f("lb", standings);
        }
    };
    struct Reply {
        static constexpr MessageType type = "3402";
        Board board;

        void Describe(WireFields& f) { f("board", board); }
    };

    void Describe(WireFields& f) { f("event_id", eventId); }
};

/// Pays the lowest of the milestones that wait.
struct ClaimRulesBasedEventMilestoneRewardRequest {
    static constexpr std::string_view path = "gr_rules_events/claim_milestone_reward/";
    std::string eventId;

    struct Reply {
        static constexpr MessageType type = "3403";
        JsonObject transaction;

        void Describe(WireFields& f) { f.IfFits("transaction", transaction); }
    };

    void Describe(WireFields& f) { f("event_id", eventId); }
};
