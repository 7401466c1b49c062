#pragma once

#include <algorithm>

#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"
#include "net/protocol/Message.h"

// A feud between factions. Members of a faction join its team with line-ups of their own. The full team meets one of
// another faction in a brawl, where everybody claims line-ups of the others and fights them. The server matches the
// teams, keeps claims, wounds and scores, and ends what is over. Whoever changes something gets the new state before
// the reply to his request, and all others whom it concerns get it as a push. Not every server does so, so the client
// also asks for it.

namespace ErrorCode {
/// The team is full, or has already gone looking for an opponent.
inline constexpr int FeudTeamIsClosed = -11080;
/// Somebody else is fighting that line-up, or it is beaten.
inline constexpr int LineupIsTaken = -11120;
/// No new fight can begin in it.
inline constexpr int BrawlIsOver = -11121;
/// The player has claimed nobody, or has let the time pass in which the fight had to begin.
inline constexpr int NoClaim = -11122;
}  // namespace ErrorCode

/// A fight that a player has begun before the end of the brawl still counts for so long after it.
inline constexpr std::chrono::seconds graceOfFeudFights{60};

/// Somebody of the other team fights a line-up.
struct FeudClaim {
    bool isClaimed = false;
    /// The player who does, and the line-up of his that he does it with.
    std::string memberId;
    std::string lineupId;

    void Describe(WireFields& f) {
        f("claimed", isClaimed);
        f("claimed_by", memberId);
        f("claimed_with", lineupId);
    }
};

struct FeudLineupRecord {
    /// Both teams of a brawl know it by this.
    std::string id;
    /// The records of the superstars with the health that the brawl has left them. An empty place has none.
    std::vector<std::optional<JsonObject>> characters;

    /// Nobody in it can fight any more.
    bool IsDefeated() const {
        return std::ranges::none_of(characters, [](const std::optional<JsonObject>& character) {
            return character && QZUtils::LoadInt(*character, "CurrentHP", 0) > 0;
        });
    }
    static std::string MakeId(std::string_view userId, size_t slot) { return fmt::format("{}-{}", userId, slot + 1); }

    void Describe(WireFields& f) {
        f("ID", id);
        f.InPlace()("Characters", characters);
    }
};

/// One faction's team that searches, fights or has fought.
struct FeudTeamRecord {
    std::string teamId;
    std::string feudId;
    std::string factionId;
    std::string factionName;
    std::string factionLogo;
    int factionLevel = 1;
    int factionCount = 0;
    /// The `teamId` of the other side. It is empty until there is one.
    std::string opponentTeamId;
    /// The brawl runs.
    bool isActive = false;
    /// These three have the same order. A score is that of the brawl.
    std::vector<std::string> memberIds;
    std::vector<std::string> memberNames;
    std::vector<int> memberScores;
    /// What the faction has scored in the whole feud.
    int factionWarScore = 0;
    /// When the team went looking for an opponent, in Unix seconds.
    int64_t searchStartTime = 0;
    /// It ends as many minutes later as the feud says. -1 before there is a brawl.
    int64_t brawlStartTime = -1;
    /// By the ids of the members, who have one for each slot of the feud, or none once the brawl is over.
    std::map<std::string, std::vector<FeudLineupRecord>> lineups;

    void Describe(WireFields& f) {
        f("team_id", teamId);
        f("feud_id", feudId);
        f("syndicate_id", factionId);
        f("syndicate_name", factionName);
        f("syndicate_symbol", factionLogo);
        f("syndicate_level", factionLevel);
        f("syndicate_member_count", factionCount);
        f("opponent_id", opponentTeamId);
        f("is_active", isActive);
        f.InPlace()("members", memberIds);
        f.InPlace()("member_names", memberNames);
        f.InPlace()("user_scores", memberScores);
        f("faction_score", factionWarScore);
        f("matchmaker_ts", searchStartTime);
        f.Optional("brawl_start_ts", brawlStartTime, -1);
        f.InPlace()("team_data", lineups);
    }
};

/// The player's own line-ups.
struct FeudRosterRecord {
    int totalTalent = 0;
    /// One list for each slot. An empty id is an empty place.
    std::vector<std::vector<std::string>> wrestlerIds;

    void Describe(WireFields& f) {
        f("Talent", totalTalent);
        f.InPlace()("Wrestlers", wrestlerIds);
    }
};

/// One faction on the feud's leaderboard.
struct FactionFeudLeaderboardEntryData {
    int rank = 0;
    std::string name;
    std::string logo;
    int level = 0;
    int memberCount = 0;
    int score = 0;

    void Describe(WireFields& f) {
        f("rank", rank);
        f("name", name);
        f("syndicate_symbol", logo);
        f("syndicate_level", level);
        f("member_count", memberCount);
        f("score", score);
    }
};

/// One member of the player's faction, by what he has scored in the feud.
struct FactionFeudLeaderboardMemberEntryData {
    int rank = 0;
    std::string name;
    int level = 0;
    std::string role;
    int score = 0;

    void Describe(WireFields& f) {
        f("rank", rank);
        f("name", name);
        f("level", level);
        f("role", role);
        f("score", score);
    }
};

/// What a player may know of the feud. It says nothing of a part that it leaves out, which then stays as the player has
/// it. Where a part is an optional itself, it can say that there is none now.
struct FeudStateMessage {
    static constexpr MessageType type = "11240";
    /// Rows of db_FactionWars, with the ids and times of these feuds.
    std::optional<JsonObject> previousFeud;
    std::optional<JsonObject> feud;
    std::optional<FeudRosterRecord> roster;
    /// The line-ups of those who wait for the next brawl, by their ids, in the order in which they have joined. There
    /// is no such team, not even an empty one, while nobody can join it.
    std::optional<std::optional<JsonObject>> pendingTeam;
    /// The team that searches or fights, and its opponent.
    std::optional<std::optional<FeudTeamRecord>> currentTeam;
    std::optional<std::optional<FeudTeamRecord>> opponentTeam;
    /// The two of the last brawl.
    std::optional<std::optional<FeudTeamRecord>> previousTeam;
    std::optional<std::optional<FeudTeamRecord>> previousOpponentTeam;
    /// What has happened to members of both teams: under `claimsKey` the `FeudClaim`s on their line-ups, by the ids of
    /// the members and of the line-ups; under the id of a member the health of his superstars, by their own ids.
    std::optional<JsonObject> progress;
    static constexpr char claimsKey[] = "claim_data";
    /// Of the running feud, or else of the last one. Whoever has scored nothing is not on them.
    std::optional<std::vector<FactionFeudLeaderboardEntryData>> factionStandings, previousFactionStandings;
    std::optional<std::vector<FactionFeudLeaderboardMemberEntryData>> memberStandings, previousMemberStandings;
    /// What the player's faction and he himself have scored in the feud.
    std::optional<int> factionWarScore;
    std::optional<int> playerWarScore;

    void Describe(WireFields& f);
};

struct GetFeudStateRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/get_feud_state/";
    static constexpr bool isQuery = true;
    using Reply = FeudStateMessage;
};

/// Keeps the player's line-ups for this feud and the next ones. Nobody may stand in two of them.
struct SaveFeudRosterRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/save_individual_faction_feud_roster/";
    struct Reply {
        static constexpr MessageType type = "11010";
    };
    std::string feudId;
    /// One list for each slot. An empty id is an empty place.
    std::vector<std::vector<std::string>> wrestlerIds;
    int totalTalent = 0;

    void Describe(WireFields& f) {
        f("faction_feud_id", feudId);
        f("wrestler_ids", wrestlerIds);
        f("total_talent", totalTalent);
    }
};

/// Enters the team with the saved line-ups. Until the brawl is over, their superstars are neither healed nor free for
/// other fights.
struct JoinFeudTeamRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/join_team/";
    struct Reply {
        static constexpr MessageType type = "11080";
    };
};

/// It is possible until the team goes looking for an opponent.
struct LeaveFeudTeamRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/leave_team/";
    struct Reply {
        static constexpr MessageType type = "11090";
    };
};

/// Whoever has claimed a line-up fights it next, with "ff" for the type of the match. A new claim gives the old one up.
struct ClaimOpponentRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/claim_opponent/";
    struct Reply {
        static constexpr MessageType type = "11120";
    };
    /// The member of the other team, and the line-up of his.
    std::string opponentId;
    std::string opponentLineupId;
    std::string ownLineupId;

    void Describe(WireFields& f) {
        f("opponent_id", opponentId);
        f("their_sub_team_id", opponentLineupId);
        f("your_sub_team_id", ownLineupId);
    }
};

/// Gives the player's claim on that line-up up. If he has none, it does nothing.
struct ReleaseOpponentRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/release_opponent/";
    struct Reply {
        static constexpr MessageType type = "11140";
    };
    std::string opponentId;
    std::string opponentLineupId;

    void Describe(WireFields& f) {
        f("opponent_id", opponentId);
        f("sub_team_id", opponentLineupId);
    }
};

/// One side of the brawl is beaten. Our server sees that by itself.
struct EndBrawlRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/end_brawl/";
    struct Reply {
        static constexpr MessageType type = "11220";
    };
    /// The player's own side has won.
    bool win = false;

    void Describe(WireFields& f) { f("win", win); }
};
