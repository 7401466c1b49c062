#pragma once

#include <algorithm>

#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"
#include "net/protocol/Message.h"

// A feud between factions. Members of a faction join its team with line-ups of their own. The full team meets one of
// another faction in a brawl, where everybody claims line-ups of the others and fights them. The server matches the
// teams, keeps claims, wounds and scores, and ends what is over. Each request is answered with the whole state, which
// also comes as a push whenever others have changed it.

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

/// One time at which a feud takes place. All times are Unix seconds.
struct FeudRunRecord {
    std::string id;
    /// Its row in db_FactionWars.
    std::string feudId;
    /// When teams can prepare, when they can join, and when all is over.
    int64_t priorTime = 0;
    int64_t startTime = 0;
    int64_t endTime = 0;
    /// When the next feud is announced.
    int64_t nextTime = 0;
    /// The scores are those of this run. Until then they are the last one's.
    bool hasStarted = false;
    /// The prizes have been given.
    bool isOver = false;

    void Describe(WireFields& f) {
        f("id", id);
        f("feud_id", feudId);
        f("prep_ts", priorTime);
        f("start_ts", startTime);
        f("end_ts", endTime);
        f("next_ts", nextTime);
        f("has_started", hasStarted);
        f("is_over", isOver);
    }
};

/// Somebody of the other team fights a line-up.
struct FeudClaim {
    /// The player who does, and the line-up of his that he does it with.
    std::string memberId;
    std::string lineupId;

    bool operator==(const FeudClaim&) const = default;

    void Describe(WireFields& f) {
        f("claimed_by", memberId);
        f("claimed_with", lineupId);
    }
};

struct FeudLineupRecord {
    /// Both teams of a brawl know it by this.
    std::string id;
    /// The records of the superstars with the health that the brawl has left them. An empty place has none.
    std::vector<std::optional<JsonObject>> characters;
    std::optional<FeudClaim> claim;

    /// Nobody in it can fight any more.
    bool IsDefeated() const {
        return std::ranges::none_of(characters, [](const std::optional<JsonObject>& character) {
            return character && QZUtils::LoadInt(*character, "CurrentHP", 0) > 0;
        });
    }
    static std::string MakeId(std::string_view userId, size_t slot) { return fmt::format("{}-{}", userId, slot + 1); }

    void Describe(WireFields& f) {
        f("ID", id);
        f("Characters", characters);
        f("claim", claim);
    }
};

struct FeudMemberRecord {
    std::string userId;
    std::string name;
    /// What he has scored in this brawl.
    int warScore = 0;
    /// One for each of the feud's slots. In a brawl that is over there are none.
    std::vector<FeudLineupRecord> lineups;

    void Describe(WireFields& f) {
        f("user_id", userId);
        f("name", name);
        f("war_score", warScore);
        f("line_ups", lineups);
    }
};

/// One faction's side in a brawl.
struct FeudTeamRecord {
    std::string factionId;
    std::string factionName;
    std::string factionLogo;
    int factionLevel = 1;
    int factionCount = 0;
    /// What the faction has scored in the whole feud.
    int factionWarScore = 0;
    /// It is empty until there is an opponent. Both teams have the same.
    std::string brawlId;
    /// When the team went looking for an opponent, and when the brawl began and ends, in Unix seconds.
    int64_t searchStartTime = 0;
    int64_t brawlStartTime = 0;
    int64_t brawlEndTime = 0;
    std::vector<FeudMemberRecord> members;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
        f("syndicate_name", factionName);
        f("syndicate_symbol", factionLogo);
        f("syndicate_level", factionLevel);
        f("syndicate_member_count", factionCount);
        f("faction_score", factionWarScore);
        f("brawl_id", brawlId);
        f("matchmaker_ts", searchStartTime);
        f("brawl_start_ts", brawlStartTime);
        f("brawl_end_ts", brawlEndTime);
        f("members", members);
    }
};

/// One faction on the feud's leaderboard.
struct FactionFeudLeaderboardEntryData {
    std::string factionId;
    int rank = 0;
    std::string name;
    std::string logo;
    int level = 0;
    int memberCount = 0;
    int score = 0;

    void Describe(WireFields& f) {
        f("syndicate_id", factionId);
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
    std::string userId;
    int rank = 0;
    std::string name;
    int level = 0;
    std::string role;
    int score = 0;

    void Describe(WireFields& f) {
        f("user_id", userId);
        f("rank", rank);
        f("name", name);
        f("level", level);
        f("role", role);
        f("score", score);
    }
};

/// All that a player may know of the feud. Without a faction, he knows only when it takes place. Whoever changes
/// something in it gets this before the reply to his request, and all others whom it concerns get it as a push.
struct FeudStateMessage {
    static constexpr MessageType type = "11240";
    std::optional<FeudRunRecord> feud;
    /// The player's own line-ups, one list for each slot: the groups of his superstars, whom a promotion does not
    /// change. An empty id is an empty place.
    std::vector<std::vector<std::string>> roster;
    /// Those who wait for the next brawl. There is no list while the faction's team searches or fights, or while the
    /// feud is not open.
    std::optional<std::vector<FeudMemberRecord>> pendingTeam;
    /// The team that searches or fights, and its opponent.
    std::optional<FeudTeamRecord> currentTeam;
    std::optional<FeudTeamRecord> opponentTeam;
    /// The two of the last brawl.
    std::optional<FeudTeamRecord> previousTeam;
    std::optional<FeudTeamRecord> previousOpponentTeam;
    /// Of the running feud, or else of the last one. Whoever has scored nothing is not on them.
    std::vector<FactionFeudLeaderboardEntryData> factionStandings;
    std::vector<FactionFeudLeaderboardMemberEntryData> memberStandings;

    void Describe(WireFields& f) {
        f("feud_data", feud);
        f("roster", roster);
        f("pending_team", pendingTeam);
        f("current_team", currentTeam);
        f("opponent_team", opponentTeam);
        f("previous_team", previousTeam);
        f("previous_op_team", previousOpponentTeam);
        f("feud_lb", factionStandings);
        f("user_lb", memberStandings);
    }
};

struct GetFeudStateRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/get_feud_state/";
    using Reply = FeudStateMessage;
};

/// Keeps the player's line-ups for this feud and the next ones. Nobody may stand in two of them.
struct SaveFeudRosterRequest {
    static constexpr std::string_view path = "gr_faction_feud/faction_feud/save_individual_faction_feud_roster/";
    struct Reply {
        static constexpr MessageType type = "11010";
    };
    /// The `FeudRunRecord::id`.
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
