#pragma once

#include "net/protocol/Message.h"

// The odd jobs: missions beside the live events, which come again, and whose pay fills a grab bag.

struct MissionRecord {
    struct Progress {
        int progress = 0;
        int total = 0;
        /// What is left of a mission that is there for a limited time, in seconds; else 0.
        int timeLeft = 0;

        void Describe(WireFields& f) {
            f("progress", progress);
            f("total", total);
            f.Optional("lte_timer", timeLeft);
        }
    };

    std::string id;
    bool isLimitedTime = false;
    /// When a mission that has been paid comes again, as a date; else empty.
    std::string coolDownEnd;
    Progress progress;

    void Describe(WireFields& f) {
        f("id", id);
        f.Optional("is_LTE", isLimitedTime);
        f.Optional("cool_down_end", coolDownEnd);
        f("progress_data", progress);
    }
};

/// It comes with the live events, and with each reply to a request that has changed it.
struct MissionBoardMessage {
    static constexpr MessageType type = "missions/board";
    /// The grab bag that the missions fill, and how many of them have been paid towards the next one.
    std::string rewardId;
    int progress = 0;
    std::vector<MissionRecord> missions;

    void Describe(WireFields& f) {
        f("reward_id", rewardId);
        f("progress", progress);
        f("missions", missions);
    }
};

/// Pays a mission that is done.
struct ClaimMissionRequest {
    static constexpr std::string_view path = "missions/claim/";
    std::string missionId;

    struct Reply {
        static constexpr MessageType type = "missions/claim";
        JsonObject transaction;

        void Describe(WireFields& f) { f.IfFits("transaction", transaction); }
    };

    void Describe(WireFields& f) { f("mission_id", missionId); }
};
