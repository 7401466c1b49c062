#pragma once

#include "net/protocol/Message.h"

// The end of a fight between two teams, and the revival that puts it off.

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

struct EndMatchRequest {
    static constexpr std::string_view path = "gr_match/match/end_match/";
    /// It is "pve", "pvp" or "ff".
    std::string matchType;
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
    /// In a feud, the fraction of health that each opponent has left.
    std::vector<float> opponentDamageList = {};
    // These three are sent only while faction wars are switched on.
    std::optional<std::vector<std::string>> opponentWrestlerIds = {};
    std::optional<int> fourMatches = {};
    std::optional<int> fiveMatches = {};
    std::string battleId = {};
    std::string streakEventId = {};

    /// What it holds depends on the type of the match, whose feature reads it.
    struct Reply {
        static constexpr MessageType type = "8001";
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
