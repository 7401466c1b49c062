#pragma once

#include "net/protocol/Message.h"

// The player's progress through the campaign, its replay limits, and the fights that a ticket skips.

struct QuestProgressRecord {
    int stars = 0;
    /// The wins that count against the quest's replay limit, and the date at which they stop counting.
    int played = 0;
    std::string refreshTime = {};
    // A fight card keeps these two from one attempt to the next.
    std::vector<float> opponentDamage = {};
    std::vector<std::string> winnerIds = {};

    void Describe(WireFields& f) {
        f.Optional("stars", stars);
        f.Optional("played", played);
        f.Optional("refresh_time", refreshTime);
        f.InPlace().Optional("opponent_damage", opponentDamage);
        f.Optional("winner_ids", winnerIds);
    }
};

struct LeagueProgressRecord {
    /// A quest is unlocked if it is here.
    std::map<std::string, QuestProgressRecord> quests = {};
    /// The quests among them that were never played, whatever their stars say.
    std::vector<std::string> newQuestIds = {};
    // Only a fight card has the rest.
    std::vector<std::string> characterIds = {};
    int totalTalent = 0;
    std::optional<std::string> transactionId = {};
    std::optional<int> usedFreePlays = {};

    void Describe(WireFields& f) {
        f.Optional("new", newQuestIds);
        f.Optional("quests", quests);
        f.InPlace().Optional("character_ids", characterIds);
        f.Optional("total_talent", totalTalent);
        f("unique_id", transactionId);
        f("used_free_plays", usedFreePlays);
    }
};

/// The unlocked leagues, by book and by the name of the difficulty. Those outside a book are in the book "Default".
struct BooksRecord {
    struct Difficulty {
        std::map<std::string, LeagueProgressRecord> leagues;

        void Describe(WireFields& f) { f.Optional("leagues", leagues); }
    };
    struct Book {
        std::map<std::string, Difficulty> difficulties;

        void Describe(WireFields& f) { f.Optional("difficulties", difficulties); }
    };

    std::map<std::string, Book> books;

    void Describe(WireFields& f) { f.Optional("books", books); }
};

struct PVEProgressRecord {
    BooksRecord current = {};
    /// The best stars ever in limited-time leagues, whose current progress starts anew with each window.
    BooksRecord lifetime = {};
    // The last id of each list counts.
    std::vector<std::string> lastActiveQuest = {};
    std::vector<std::string> lastActiveQuestMain = {};

    void Describe(WireFields& f) {
        current.Describe(f);
        f.Optional("lte_persistent_data", lifetime);
        f.Optional("last_active_quest", lastActiveQuest);
        f.Optional("last_active_quest_main", lastActiveQuestMain);
    }
};

struct PVEProgressMessage {
    static constexpr MessageType type = "3150";
    /// Without it, all stays as it is.
    std::optional<PVEProgressRecord> progress;

    void Describe(WireFields& f) { f("progress", progress); }
};

struct GetPVEProgressRequest {
    static constexpr std::string_view path = "pve/progress/";
    static constexpr bool isQuery = true;
    using Reply = PVEProgressMessage;
};

struct RefreshPVELimitRequest {
    static constexpr std::string_view path = "pve/refresh_pve_limit_by_hc/";
    std::string bookId = "Default";
    /// It is "normal", "hard" or "hell".
    std::string difficulty;
    std::string leagueId = {};
    std::string questId;

    struct Reply {
        static constexpr MessageType type = "3157";
    };

    void Describe(WireFields& f) {
        f("book_id", bookId);
        f("difficulty", difficulty);
        f("league_id", leagueId);
        f("quest_id", questId);
    }
};

struct SimulateMatchRequest {
    static constexpr std::string_view path = "gr_match/match/simulate_match/";
    static constexpr int mostMatches = 20;
    /// Each skipped fight costs one of these.
    static constexpr std::string_view ticketId = "SimTicket";

    std::string bookId = "Default";
    std::string leagueId = {};
    std::string questId;
    int difficulty = 0;
    int matchCount = 1;
    int totalOpponentTalent = 0;

    struct Reply {
        static constexpr MessageType type = "8003";
        /// Each fight has a list of `RewardRecords`, in which the rank XP comes last.
        std::vector<JsonArray> rewards;
        int factionXP = 0;

        void Describe(WireFields& f) {
            f("rewards", rewards);
            f.IfFits("faction_xp", factionXP);
        }
    };

    void Describe(WireFields& f) {
        f("book_id", bookId);
        f("league_id", leagueId);
        f("quest_id", questId);
        f("difficulty", difficulty);
        f.Within("match_count", matchCount, 1, mostMatches);
        f("total_opponent_talent", totalOpponentTalent);
    }
};
