#pragma once

#include "net/protocol/Message.h"

// The tournaments between players. The server keeps every score and writes every line-up; a client only names the
// wrestlers who defend for it, and whom it attacks.

namespace ErrorCode {
/// The player has never entered a tournament. A line-up for the defence has to come first.
inline constexpr int NoTournamentRecord = -2001;
/// No tournament runs.
inline constexpr int NoTournament = -2002;
/// The opponent is no longer on offer.
inline constexpr int OpponentGone = -2010;
/// Somebody is attacking the opponent, or has done so a short while ago.
inline constexpr int OpponentShielded = -2055;
inline constexpr int AlreadyAvenged = -2056;
/// The player is banned from the tournaments.
inline constexpr int TournamentForbidden = -2057;
}  // namespace ErrorCode

/// What runs now: rows of the schedule, with the times and ids of this run. `PVPTournamentEntry` reads them. The first
/// one counts.
struct TournamentsMessage {
    static constexpr MessageType type = "2001";
    std::vector<JsonObject> tournaments;

    void Describe(WireFields& f) { f.Rest("tournaments", tournaments); }
};

struct GetTournamentsRequest {
    static constexpr std::string_view path = "gr_tournament/r6/get_tournaments/";
    static constexpr bool isQuery = true;
    using Reply = TournamentsMessage;
};

/// Enters the running tournament. Whoever is in it already loses nothing.
struct JoinTournamentRequest {
    static constexpr std::string_view path = "gr_tournament/r6/join_tournament/";
    struct Reply {
        static constexpr MessageType type = "2003";
    };
};

/// How a player stands in the running tournament.
struct GRTournamentPlayerData {
    std::string playerName;
    std::string leagueID = "Unranked";
    int battles = 0;
    int attackWins = 0;
    int defenseWins = 0;
    int winStreak = 0;
    /// When the streak is over, in Unix seconds; 0 without one.
    int64_t winStreakResetTime = 0;
    int fame = 0;
    /// The fame of the last milestone that was reached.
    int fameLastMilestone = 0;
    int rankpoint = 0;
    /// The place on the global leaderboard.
    int currentRank = 999;
    /// When the next match may begin, in Unix milliseconds; 0 for at once.
    int64_t matchCooldown = 0;

    void Describe(WireFields& f) {
        // An odd value must not close the tournament.
        f.IfFits("player_name", playerName);
        f.IfFits("league_id", leagueID);
        f.IfFits("battles", battles);
        f.IfFits("atk_wins", attackWins);
        f.IfFits("def_wins", defenseWins);
        f.IfFits("win_streak", winStreak);
        f.Optional("win_streak_reset_time", winStreakResetTime);
        f.IfFits("fame", fame);
        f.IfFits("last_milestone_fame", fameLastMilestone);
        f.IfFits("elo", rankpoint);
        f.Optional("current_rank", currentRank, 999);
        f.Optional("match_cooldown", matchCooldown);
    }
};

struct TournamentPlayerMessage {
    static constexpr MessageType type = "2050";
    GRTournamentPlayerData player;

    void Describe(WireFields& f) { f("player", player); }
};

/// It is refused with `NoTournamentRecord` for somebody who has never entered one.
struct GetTournamentPlayerRequest {
    static constexpr std::string_view path = "gr_tournament/r6/get_pvp/";
    static constexpr bool isQuery = true;
    using Reply = TournamentPlayerMessage;
};

/// A wrestler of somebody else's team. `StoredLineUp.h` writes and builds them.
struct GROpponentWrestlerData {
    std::string ID;
    int level = 1;
    /// The id of a move, its level, the next id and so on.
    JsonArray cards;
    /// The rarity at which he began.
    int startStar = 1;
    int gearLevel = 1;
    /// 1 for each filled slot, and 0 for each free one.
    std::vector<int> gearSlots = {};
    /// The id of a trainer, his talent, the next id and so on.
    JsonArray trainers = {};
    std::string skinVisualID = {};
    int skinBoostCount = 0;
    std::vector<JsonObject> weapons = {};

    void Describe(WireFields& f) {
        f("ID", ID);
        f("level", level);
        f("cards", cards);
        f.Optional("StartStar", startStar, 1);
        f.Optional("GearLvl", gearLevel, 1);
        f.InPlace().Optional("GearSlots", gearSlots);
        f.Optional("trainers", trainers);
        f.Optional("SkinVisualID", skinVisualID);
        f.Optional("SkinBoostCount", skinBoostCount);
        f.Optional("Weapons", weapons);
    }
};

/// Says who defends for the player from now on, in this order.
struct SetDefenceRequest {
    static constexpr std::string_view path = "gr_tournament/r6/set_pvp/";
    /// Our server takes only the ids from it, of the wrestlers' present forms or of their groups.
    std::vector<GROpponentWrestlerData> wrestlerData;
    std::string playerName = {};
    int talent = 0;

    struct Reply {
        static constexpr MessageType type = "2040";
    };

    void Describe(WireFields& f) {
        f("pName", playerName);
        f.JsonText("loadout", wrestlerData);
        f("talent", talent);
    }
};

/// Somebody whom the player may attack, with the team that defends for him.
struct GROpponentData {
    std::string ID;
    std::string playerName;
    int talent = 0;
    /// The rank points.
    int elo = 0;
    std::string leagueID;
    // What the match is worth. The server pays exactly this; the second is negative.
    int rankpointWinDelta = 0;
    int rankpointLoseDelta = 0;
    std::vector<GROpponentWrestlerData> wrestlerData;

    void Describe(WireFields& f) {
        f("user_id", ID);
        f("player_name", playerName);
        f("talent", talent);
        f("elo", elo);
        f("league_id", leagueID);
        f.Group("elos_expected", [this](WireFields& deltas) {
            deltas("p1_win_delta", rankpointWinDelta);
            deltas("p1_lose_delta", rankpointLoseDelta);
        });
        f.JsonText("loadout", wrestlerData);
    }
};

/// Gives the opponents whom the player has not attacked yet, or others for a price.
struct RequestOpponentsRequest {
    static constexpr std::string_view path = "gr_tournament/r6/request_opponents/";
    static constexpr bool isQuery = true;
    /// Others for `MiscParams::PVPCostToFindNewMatch`.
    bool refresh = false;

    struct Reply {
        static constexpr MessageType type = "2005";
        std::vector<GROpponentData> opponents;

        void Describe(WireFields& f) {
            f.Group("reply", [this](WireFields& reply) { reply("opponents", opponents); });
        }
    };

    void Describe(WireFields& f) { f("refresh", refresh); }
};

/// Announces a match against one of the offered opponents, or against the one whom `RequestRevengeRequest` has given.
/// `StartMatchRequest` with the type "pvp" has to follow.
struct AnnounceMatchRequest {
    static constexpr std::string_view path = "gr_tournament/r6/match_start/";
    std::string opponentId;
    /// The entry of the battle log that the match avenges; empty for any other match.
    std::string revengeId = {};

    struct Reply {
        static constexpr MessageType type = "2007";
    };

    void Describe(WireFields& f) {
        f("opponent_id", opponentId);
        f.Optional("revenge_id", revengeId);
    }
};

/// Asks for the team of an attacker in the battle log.
struct RequestRevengeRequest {
    static constexpr std::string_view path = "gr_tournament/r6/match_revenge/";
    static constexpr bool isQuery = true;
    std::string revengeId;

    struct Reply {
        static constexpr MessageType type = "2009";
        GROpponentData opponent;

        void Describe(WireFields& f) { f("opponent", opponent); }
    };

    void Describe(WireFields& f) { f("revenge_id", revengeId); }
};

/// What a revenge that is refused with `OpponentShielded` has in place of its reply.
struct OpponentShieldedMessage {
    static constexpr MessageType type = RequestRevengeRequest::Reply::type;
    /// When the opponent can be attacked again, in Unix seconds.
    int64_t shieldEnd = 0;

    void Describe(WireFields& f) { f.Optional("shield_end", shieldEnd); }
};

/// One match in which the player has attacked or was attacked.
struct GRBattleLogEntry {
    bool win = false;
    /// "2020-01-31T18:00:00Z"
    std::string battleTime;
    /// It is empty unless the player may take revenge.
    std::string revengeId;
    /// What it has done to the player's rank points.
    int rankpointdelta = 0;
    /// Whether the player was attacked.
    bool defender = false;
    // How the player stood after it, and with whom.
    int elosnapshot = 0;
    std::string currentLeagueName;
    int totalplayertalent = 0;
    std::vector<std::string> wrestlers;
    /// Of the opponent's wrestlers, only ids, levels and moves are told, and what a match would be worth is not.
    GROpponentData opponent;

    void Describe(WireFields& f) {
        f("win", win);
        f("timestamp", battleTime);
        f("revenge_id", revengeId);
        f("elo_delta", rankpointdelta);
        f.Optional("defender", defender, !revengeId.empty());
        f("current_elo", elosnapshot);
        f("my_league_id", currentLeagueName);
        f("total_player_talent", totalplayertalent);
        f("wrestlers", wrestlers);
        f("opponent_id", opponent.ID);
        f("opponent_name", opponent.playerName);
        f("opponent_elo", opponent.elo);
        f("opponent_league_id", opponent.leagueID);
        f("opponent_talent", opponent.talent);
        f.JsonText("opponent_data", opponent.wrestlerData);
    }
};

struct GetBattleLogRequest {
    static constexpr std::string_view path = "gr_tournament/r6/get_battle_log/";
    static constexpr bool isQuery = true;

    struct Reply {
        static constexpr MessageType type = "2080";
        /// Each is the JSON text of a `GRBattleLogEntry`, the newest first.
        std::vector<std::string> entries;

        void Describe(WireFields& f) { f.Rest("entries", entries); }
    };
};

/// Takes `ItemParams::PVP_ReplayCost`, or nothing if the wait has just ended.
struct ClearMatchCooldownRequest {
    static constexpr std::string_view path = "gr_tournament/r6/clear_match_cooldown/";

    struct Reply {
        static constexpr MessageType type = "2081";
    };
};

struct GRLeaderboardEntry {
    std::string playername;
    /// It counts from 1.
    int rank = 0;
    int rankpoint = 0;
    std::string currentleague;
    std::string playerId;
    // Both are empty for a player who is in no faction.
    std::string allianceId = {};
    std::string alliancename = {};

    void Describe(WireFields& f) {
        f("name", playername);
        f("rank", rank);
        f("elo", rankpoint);
        f("league", currentleague);
        f.Optional("user_id", playerId);
        f.Optional("alliance_id", allianceId);
        f.Optional("alliance_name", alliancename);
    }
};

struct GRLeaderboard {
    std::vector<GRLeaderboardEntry> leaderboard;
    /// 0 for a player who is not in the tournament.
    int myrank = 0;

    void Describe(WireFields& f) {
        f("lb", leaderboard);
        f.IfFits("my_rank", myrank);
    }
};

/// The best of the tournament, those around the player, or the player's faction.
enum class LeaderboardType { Global, User, Faction };

template <LeaderboardType board>
struct GetLeaderboardRequest {
    static constexpr std::string_view path = std::array<std::string_view, 3>{
        "gr_tournament/r6/global_lb/", "gr_tournament/r6/user_lb/", "gr_tournament/r6/syndicate_lb/"}[int(board)];
    static constexpr bool isQuery = true;

    struct Reply {
        static constexpr MessageType type = std::array<MessageType, 3>{"2031", "2030", "2032"}[int(board)];
        GRLeaderboard leaderboard;

        void Describe(WireFields& f) { f("leaderboard", leaderboard); }
    };
};
