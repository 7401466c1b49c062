#pragma once

#include <algorithm>

#include "net/protocol/Message.h"

// What the members of a faction ask each other for: hearts, and health for an injured superstar.

namespace ErrorCode {
/// The help is not needed any more, or the player has helped already.
inline constexpr int HelpIsOver = -61;
}  // namespace ErrorCode

/// What a member asks the others for. The first three fields together name the request.
struct HealRequest {
    std::string userId;
    /// The id of the form.
    std::string wrestlerId;
    /// In Unix seconds.
    int64_t timeSubmission = 0;
    std::string playerName;
    /// Those who have helped already, and how many it takes.
    std::vector<std::string> helperIds;
    int progressMax = 1;
    /// In Unix seconds.
    int64_t timeExpire = 0;

    bool IsComplete() const { return std::ssize(helperIds) >= progressMax; }
    bool WasHelpedBy(std::string_view id) const { return std::ranges::count(helperIds, id) > 0; }

    void Describe(WireFields& f) {
        f("UserId", userId);
        f("wrestlerId", wrestlerId);
        f("timeSubmission", timeSubmission);
        f("playerName", playerName);
        f("helperIds", helperIds);
        // Some servers only tell how many have helped, and who was the last.
        int progress = static_cast<int>(helperIds.size());
        f("progressCurrent", progress);
        std::string newestHelper = helperIds.empty() ? "" : helperIds.back();
        f("helperPlayerId", newestHelper);
        if (progress > std::ssize(helperIds)) {
            constexpr int mostHelpers = 100;
            helperIds.assign(std::min(progress, mostHelpers), "");
            helperIds.back() = newestHelper;
        }
        f("progressMax", progressMax);
        f("timeExpire", timeExpire);
    }
};

/// All requests for help in the player's faction that still count, the oldest first. Every member gets it when one has
/// come, has moved on or has gone.
struct HealRequestsMessage {
    static constexpr MessageType type = "266";
    /// Those of the player himself, which `requests` holds as well.
    std::optional<std::vector<HealRequest>> own;
    /// Some servers tell of the others' only as they come.
    std::optional<std::vector<HealRequest>> requests;

    void Describe(WireFields& f) {
        f("own_requests", own);
        f("requests", requests);
    }
};

/// For the others, when a member asks for help.
struct HealRequestedMessage {
    static constexpr MessageType type = "4000";
    HealRequest request;

    void Describe(WireFields& f) { f("request", request); }
};

struct GetHealRequestDataRequest {
    static constexpr std::string_view path = "yk_syndicate/get_heal_request_data/";
    static constexpr bool isQuery = true;
    using Reply = HealRequestsMessage;
};

/// Asks the faction to heal an injured superstar, or for hearts if that one is well.
struct SendHealRequestRequest {
    static constexpr std::string_view path = "gr_healtask/request_heal/";
    struct Reply {
        static constexpr MessageType type = "4003";
    };
    std::string wrestlerId;
    // These describe the injury, which our server knows by itself. Whoever only wants hearts says that it ends at 0.
    std::optional<std::string> uniqueId = {};
    std::optional<int64_t> timeSubmission = {};
    std::optional<int64_t> timeExpire = {};

    void Describe(WireFields& f) {
        f("wrestlerId", wrestlerId);
        f("wrestlerUId", uniqueId);
        f("timeSubmission", timeSubmission);
        f("timeExpire", timeExpire);
    }
};

/// It costs the player a heart.
struct AcceptHealRequestRequest {
    static constexpr std::string_view path = "gr_healtask/accept_heal_request/";
    struct Reply {
        static constexpr MessageType type = "4004";
        HealRequest request;

        void Describe(WireFields& f) { f("request", request); }
    };
    std::string userId;
    std::string wrestlerId;

    void Describe(WireFields& f) {
        f("otherPlayerId", userId);
        f("wrestlerId", wrestlerId);
    }
};
