#pragma once

#include "engine/base/EnumNames.h"
#include "net/protocol/Message.h"

// What tests and plays ask of a server that was started with --test-controls. No other server answers these.

struct MoveClockRequest {
    static constexpr std::string_view path = "test/move_clock/";
    static constexpr RequestAccess access = RequestAccess::Key;
    /// Forward, or back if negative.
    int seconds = 0;

    void Describe(WireFields& f) {
        f.Within("seconds", seconds, -WireValues::largestFormInt, WireValues::largestFormInt);
    }
};

struct SeedDiceRequest {
    static constexpr std::string_view path = "test/seed/";
    static constexpr RequestAccess access = RequestAccess::Key;
    uint32_t seed = 0;

    void Describe(WireFields& f) { f("seed", seed); }
};

/// Its reply carries the messages that tell the player of the gift, and a `DebugConsoleMessage`.
struct GiveRequest {
    static constexpr std::string_view path = "test/give/";
    static constexpr RequestAccess access = RequestAccess::Key;
    std::string playerId;
    std::string itemId;
    int amount = 1;

    void Describe(WireFields& f) {
        f("player_id", playerId);
        f("item_id", itemId);
        f("amount", amount);
    }
};

/// What the server says to a developer's command.
struct DebugConsoleMessage {
    static constexpr MessageType type = "5000";
    std::string text;

    void Describe(WireFields& f) { f("text", text); }
};

enum class ServerFault {
    /// The request is not run, and its awaited message carries the error code -`number`.
    Refuse,
    /// The request is not run, and gets the status 503.
    Busy,
    /// The reply comes `number` seconds late.
    Delay,
    /// The request is run, and the connection breaks before the reply's body.
    Lose,
    /// The request is run, and the reply's body is nonsense.
    Rubbish,
    /// The connection breaks in the middle of the reply's body.
    Half,
    /// The request arrives twice, as over a network that repeats it, and the second reply reaches the client.
    Twice,
    /// The request is run, and unless it is a query, the reply says nothing but success.
    Terse,
    /// The reply is an archive with an entry named "../escaped.json".
    Escape,
    /// The request is not run, and the reply carries `messages`.
    Pretend,
};
ENUM_NAMES(ServerFault, Refuse, Busy, Delay, Lose, Rubbish, Half, Twice, Terse, Escape, Pretend);

/// Spoils the next `times` requests or downloads whose path contains `pathPart`. With 0 `times`, it spoils nothing
/// more.
struct SpoilRequest {
    static constexpr std::string_view path = "test/spoil/";
    static constexpr RequestAccess access = RequestAccess::Key;
    ServerFault fault = ServerFault::Lose;
    std::string pathPart;
    int number = 1;
    int times = 1;
    /// A list of messages, as JSON.
    std::string messages;

    void Describe(WireFields& f) {
        f("fault", fault);
        f("path_part", pathPart);
        f("number", number);
        f("times", times);
        f("messages", messages);
    }
};

/// Asks what a player owns, as the server has stored it. No fault or damage reaches the reply.
struct ListBelongingsRequest {
    static constexpr std::string_view path = "test/belongings/";
    static constexpr RequestAccess access = RequestAccess::Key;
    std::string playerId;

    void Describe(WireFields& f) { f("player_id", playerId); }

    struct Reply {
        /// Of every currency that does not grow back by itself, also those that the player lacks.
        std::map<std::string, int> amounts;
        std::map<std::string, int> posters;
        int rankXP = 0;
        std::vector<JsonObject> weapons;
        std::vector<JsonObject> wrestlers;

        void Describe(WireFields& f) {
            f("amounts", amounts);
            f("posters", posters);
            f("rank_xp", rankXP);
            f("weapons", weapons);
            f("wrestlers", wrestlers);
        }
    };
};

/// Damages one thing that the server sends from now on, as its log then tells.
struct DamageRequest {
    static constexpr std::string_view path = "test/damage/";
    static constexpr RequestAccess access = RequestAccess::Key;
    /// One of those that `Reply` has named to an earlier game. Nothing is damaged if it is empty.
    std::string target;
    /// Chooses the value inside the target, and what becomes of it.
    uint32_t seed = 0;
    /// Only the target that is sent as the first, second, ... one; 0 for all of them.
    int occurrence = 0;
    /// Whether the server loads its own tables anew, with the same damage.
    bool alsoForServer = false;

    void Describe(WireFields& f) {
        f("target", target);
        f("seed", seed);
        f("occurrence", occurrence);
        f("also_for_server", alsoForServer);
    }

    struct Reply {
        /// What the server has sent since the first `DamageRequest`, and how often.
        std::map<std::string, int> counts;

        void Describe(WireFields& f) { f("counts", counts); }
    };
};
