#pragma once

#include "net/protocol/Message.h"

// A fight between two teams: its start, a revival, its end, and the loot boxes that its stars have left locked.

namespace ErrorCode {
inline constexpr int QuestLocked = -2112;
}  // namespace ErrorCode

/// What a PVP match has earned.
struct GRBattleReward {
    int winstreak = 0;
    int winstreakresettime = 0;
    int famepointdelta = 0;
    int famepoint = 0;
    int rankpointdelta = 0;
    int rankpoint = 0;
    int rankpointdeltaopponent = 0;
    int rankpointopponent = 0;
    int xp = 0;

    void Describe(WireFields& f) {
        f("win_streak", winstreak);
        f("win_streak_reset_time", winstreakresettime);
        f("fame_delta", famepointdelta);
        f("fame", famepoint);
        f("elo_delta", rankpointdelta);
        f("elo", rankpoint);
        f("opponent_elo_delta", rankpointdeltaopponent);
        f("opponent_elo", rankpointopponent);
        f("xp", xp);
    }
};

struct StartMatchRequest {
    static constexpr std::string_view path = "gr_match/match/start_match/";
    /// The player's wrestlers, each with the ids of his trainers.
    std::map<std::string, std::vector<std::string>> wrestlerIds = {};
    /// It is "pve", "pvp" or "ff".
    std::string matchType = "pve";
    // A match for "pvp" or "ff" has no quest, and leaves these four out.
    std::string bookId = "Default";
    int difficulty = 0;
    std::string leagueId = "Default";
    std::string questId = "Unknown";
    std::vector<std::string> consumableIds = {};
    std::string streakEventId = {};

    struct Reply {
        static constexpr MessageType type = "8000";
        /// The records of the team, with the health that it takes into the fight.
        JsonArray wrestlers;
        JsonObject streak = {};

        void Describe(WireFields& f) {
            f.IfFits("wrestlers", wrestlers);
            f.IfFits("streak", streak);
        }
    };

    void Describe(WireFields& f) {
        f("wrestler_ids", wrestlerIds);
        f("match_type", matchType);
        if (matchType != "pvp" && matchType != "ff") {
            f("book_id", bookId);
            f("difficulty", difficulty);
            f("league_id", leagueId);
            f("quest_id", questId);
        }
        f.Optional("consumable_ids", consumableIds);
        f.Optional("current_streak_event_id", streakEventId);
    }
};

struct EndMatchRequest {
    static constexpr std::string_view path = "gr_match/match/end_match/";
    /// It is "pve", "pvp" or "ff".
    std::string matchType = "pve";
    /// The player's own wrestlers, and the health that each has lost.
    std::vector<std::string> wrestlerIds = {};
    std::vector<int> damageList = {};
    std::string bookId = "Default";
    std::string leagueId = "Default";
    std::string questId = "Unknown";
    int difficulty = 0;
    int stars = 0;
    int pins = 0;
    int pinned = 0;
    /// It is 1 for a win, 0 for a loss and -1 for a fight that was quit.
    int win = 0;
    int lootGemsDestroyed = 0;
    int totalPlayerTalent = 0;
    int totalOpponentTalent = 0;
    /// On a fight card and in a feud, the fraction of his full health that each opponent has left.
    std::vector<float> opponentDamageList = {};
    // These three are sent only while faction wars are switched on.
    std::optional<std::vector<std::string>> opponentWrestlerIds = {};
    std::optional<int> fourMatches = {};
    std::optional<int> fiveMatches = {};
    std::string battleId = {};
    std::string streakEventId = {};

    struct Reply {
        static constexpr MessageType type = "8001";
        std::string matchType;
        /// For "pve" they are a list (the rewards, the rank XP, and last the first-clear prize or ""), the faction's XP
        /// and the number of base rewards. For "pvp" it is one `GRBattleReward`. For "ff" they are the records of the
        /// team, the war score and its breakdown.
        std::vector<JsonValue> results;

        void Describe(WireFields& f) {
            f.IfFits("match_type", matchType);
            f.Rest("results", results);
        }
    };

    void Describe(WireFields& f) {
        f("match_type", matchType);
        f("wrestler_ids", wrestlerIds);
        f("damage_list", damageList);
        f("book_id", bookId);
        f("league_id", leagueId);
        f("quest_id", questId);
        f("difficulty", difficulty);
        f("stars", stars);
        f("pins", pins);
        f("pinned", pinned);
        f.Within("win", win, -1, 1);
        f("loot_gems_destroyed", lootGemsDestroyed);
        f("total_player_talent", totalPlayerTalent);
        f("total_opponent_talent", totalOpponentTalent);
        f("opponent_damage_list", opponentDamageList);
        f("op_wrestler_ids", opponentWrestlerIds);
        f("four_match", fourMatches);
        f("five_match", fiveMatches);
        f("battle_id", battleId);
        f.Optional("current_streak_event_id", streakEventId);
    }
};

struct ResurrectRequest {
    static constexpr std::string_view path = "gr_match/match/resurrect/";
    std::string wrestlerId;
    /// The revivals that this fight has had before.
    int resurrectCount = 0;
    std::string battleId = {};
    std::string stageId = {};

    struct Reply {
        static constexpr MessageType type = "8002";
    };

    void Describe(WireFields& f) {
        f("wrestler_id", wrestlerId);
        f("resurrect_count", resurrectCount);
        f("battle_id", battleId);
        f.Optional("stage_id", stageId);
    }
};

struct OpenLockedLootBoxRequest {
    static constexpr std::string_view path = "gr_match/match/open_locked_loot_box/";
    /// The box of the first star is 0.
    int boxIndex = 0;
    int totalOpponentTalent = 0;

    struct Reply {
        static constexpr MessageType type = "8005";
        std::vector<JsonValue> rewards;

        void Describe(WireFields& f) { f("rewards", rewards); }
    };

    void Describe(WireFields& f) {
        f("box_index", boxIndex);
        f("total_opponent_talent", totalOpponentTalent);
    }
};
