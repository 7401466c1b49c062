#pragma once

#include "net/protocol/Message.h"

// The level game. The server opens an attempt when a level starts and closes it with the report of its end. It keeps
// the player's level itself, and decides every price and reward from its tables.

namespace ErrorCode {
/// The level is not the one that the server has next for this player.
inline constexpr int LevelTooLow = -2117;
inline constexpr int TrialRefused = -2118;
}  // namespace ErrorCode

struct LevelProgressMessage {
    static constexpr MessageType type = "8007";
    /// The index of the next regular level.
    int currentLevel = 0;

    void Describe(WireFields& f) { f("current_level", currentLevel); }
};

struct GetLevelProgressRequest {
    static constexpr std::string_view path = "gr_match/match/level_progress/";
    static constexpr bool isQuery = true;
    using Reply = LevelProgressMessage;
};

/// It costs the pre-match consumables and a heart, unless hearts are unlimited. An attempt that is still open counts as
/// lost.
struct StartLevelRequest {
    static constexpr std::string_view path = "gr_match/match/start_level/";
    std::string posterId = {};
    std::string levelId;
    std::vector<std::string> autoConsumableIds = {};
    std::vector<std::string> consumableIds = {};
    std::vector<std::string> trialOffers = {};
    /// The client's own name for this start, by which it can withdraw it without having heard the answer.
    std::string startId = {};

    struct Reply {
        static constexpr MessageType type = "8000";
        JsonObject streak;
        /// It is 0 at a server that knows the attempt by itself.
        int attemptId = 0;

        void Describe(WireFields& f) {
            f.IfFits("streak", streak);
            f.IfFits("attempt_id", attemptId);
        }
    };

    void Describe(WireFields& f) {
        f("poster_id", posterId);
        f("level_id", levelId);
        f.Optional("auto_consumable_ids", autoConsumableIds);
        f.Optional("consumable_ids", consumableIds);
        f.Optional("trial_offers", trialOffers);
        f.Optional("start_id", startId);
    }
};

struct LevelEndedMessage {
    static constexpr MessageType type = "8001";
    bool won = false;
    /// Each is the JSON text of a `GrabBagOpenData`. Only what came out of a chest has a "bag_id".
    std::vector<std::string> rewards;
    JsonObject streak;
    /// One of the hearts among the rewards is the one that the start took.
    bool returnsHeart = false;

    void Describe(WireFields& f) {
        f.IfFits("won", won);
        f.IfFits("rewards", rewards);
        f.IfFits("streak", streak);
        JsonValue flag = returnsHeart;
        f.Optional("returns_heart", flag);
        returnsHeart = flag == JsonValue(true);  // Other servers have something else in this place.
    }
};

/// An attempt that has been reported already gets the same answer again, and nothing more is granted. Without the
/// attempt's number, the report is about the one that is open.
struct EndLevelRequest {
    static constexpr std::string_view path = "gr_match/match/end_level/";
    using Reply = LevelEndedMessage;
    int attemptId = 0;
    std::string posterId = {};
    std::string wrestlerId = {};
    std::string levelId;
    int stars = 0;
    /// It is 1 for a win, 0 for a loss and -1 for a battle that was quit.
    int win = 0;
    std::vector<int> collectedSpawns = {};
    JsonObject playDetails = {};
    std::vector<std::string> trialOffers = {};
    /// With this, the report only says that no level followed that start. What the start took, if anything, comes back.
    std::string withdrawnStartId = {};

    void Describe(WireFields& f) {
        f.Optional("attempt_id", attemptId);
        f("poster_id", posterId);
        f("wrestler_id", wrestlerId);
        f("level_id", levelId);
        f.Within("stars", stars, 0, 3);
        f.Within("win", win, -1, 1);
        f("collected_spawns", collectedSpawns);
        f("play_details", playDetails);
        f.Optional("trial_offers", trialOffers);
        f.Optional("withdrawn_start_id", withdrawnStartId);
    }
};

/// The price follows from the purchases of the open attempt.
struct BuyLevelMovesRequest {
    static constexpr std::string_view path = "gr_match/match/buy_level_moves/";
    int levelIndex = 0;

    struct Reply {
        static constexpr MessageType type = "8006";
        bool isBought = true;
        int moves = 0;

        void Describe(WireFields& f) {
            f("ok", isBought);
            f.IfFits("moves", moves);
        }
    };

    void Describe(WireFields& f) { f("level_id", levelIndex); }
};

struct UseConsumableRequest {
    static constexpr std::string_view path = "gr_consumables/use_consumable/";
    std::string consumableId;

    struct Reply {
        static constexpr MessageType type = "3200";
    };

    void Describe(WireFields& f) { f("consumable_id", consumableId); }
};
