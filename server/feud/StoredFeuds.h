#pragma once

#include <algorithm>

#include "net/protocol/FeudRecords.h"

// What the server stores of feuds. It is read and changed through `Feuds`.

/// One time at which a feud takes place. All times are Unix seconds.
struct FeudRunRecord {
    std::string id;
    /// Its row in db_FactionWars.
    std::string feudId;
    /// When teams can prepare, when they can join, and when all is over.
    int64_t priorTime = 0;
    int64_t startTime = 0;
    int64_t endTime = 0;
    /// The scores are those of this run. Until then they are the last one's.
    bool hasStarted = false;
    /// The prizes have been given.
    bool isOver = false;

    /// Its scores are those that count now.
    bool IsRunning() const { return hasStarted && !isOver; }

    void Describe(WireFields& f) {
        f("id", id);
        f("feud_id", feudId);
        f("prep_ts", priorTime);
        f("start_ts", startTime);
        f("end_ts", endTime);
        f("has_started", hasStarted);
        f("is_over", isOver);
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
        f.InPlace()("line_ups", lineups);
    }
};

/// One faction's side in a brawl.
struct FeudSide {
    std::string factionId;
    std::string factionName;
    std::string factionLogo;
    int factionLevel = 1;
    int factionCount = 0;
    /// What the faction has scored in the whole feud.
    int factionWarScore = 0;
    /// It is empty until there is an opponent. Both sides have the same.
    std::string brawlId;
    /// When the team went looking for an opponent, and when the brawl began and ends, in Unix seconds.
    int64_t searchStartTime = 0;
    int64_t brawlStartTime = 0;
    int64_t brawlEndTime = 0;
    std::vector<FeudMemberRecord> members;

    /// The faction's next team has another one.
    std::string GetTeamId() const { return fmt::format("{}-{}", factionId, searchStartTime); }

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

/// Of the whole world: the feud that was announced last.
struct StoredFeud {
    static constexpr std::string_view stateKey = "feud";
    FeudRunRecord run;
    /// The last one that has started before it.
    FeudRunRecord previousRun;
    /// What the players know of this run: 1 if it is too late to pick line-ups and join a team, 2 if it is too late to
    /// join one at all.
    int closedDoors = 0;
    /// Up to this Unix second, everything has happened that had to happen in `activeFactions`.
    int64_t playedUntil = 0;
    /// The factions with a team that waits, searches or fights.
    std::vector<std::string> activeFactions;
    /// What the cast scores without players is not in it until the feud ends.
    std::map<std::string, int> factionScores;
    /// By the ids of the faction and the player. It holds only those who have scored.
    std::map<std::string, int> playerScores;
    /// How long each faction has had a team with players, or against one. Then its cast scores only there.
    std::map<std::string, int> busySeconds;

    void Describe(WireFields& f) {
        f("run", run);
        f("previousRun", previousRun);
        f("closedDoors", closedDoors);
        f("playedUntil", playedUntil);
        f("activeFactions", activeFactions);
        f("factionScores", factionScores);
        f("playerScores", playerScores);
        f("busySeconds", busySeconds);
    }
};

/// One line-up attacks one of the other team. The claims that the players see follow from these.
struct FeudAttack {
    std::string attackerId;
    std::string lineupId;
    std::string targetId;
    /// When a cast member's attack is decided, and when a player's is given up if the fight has not begun.
    int64_t endTime = 0;
    /// When a player's fight has begun; 0 before that.
    int64_t beginTime = 0;

    bool HasPlayerBegun() const { return beginTime > 0; }

    void Describe(WireFields& f) {
        f("attackerId", attackerId);
        f("lineupId", lineupId);
        f("targetId", targetId);
        f("endTime", endTime);
        f("beginTime", beginTime);
    }
};

/// Of a faction. Its team has no members while nobody takes part.
struct StoredFeudTeam {
    static constexpr std::string_view stateKey = "feudTeam";
    /// The names and scores of the faction are worked out when a client asks, as long as there is the faction.
    FeudSide team;
    // When the first and the last member have joined, also if they have left since.
    int64_t firstJoinTime = 0;
    int64_t lastJoinTime = 0;
    /// The faction on the other side of the brawl.
    std::string opponentId;
    std::vector<FeudAttack> attacks;
    std::optional<FeudSide> previousTeam;
    std::optional<FeudSide> previousOpponentTeam;

    bool IsWaiting() const { return !team.members.empty() && team.searchStartTime == 0; }
    bool IsSearching() const { return team.searchStartTime != 0 && team.brawlId.empty(); }
    bool IsFighting() const { return !team.brawlId.empty(); }

    // Null for somebody, or for a line-up, that is not in the team.
    FeudMemberRecord* FindMember(std::string_view userId) {
        const auto found = std::ranges::find(team.members, userId, &FeudMemberRecord::userId);
        return found == team.members.end() ? nullptr : &*found;
    }
    FeudMemberRecord* FindOwner(std::string_view lineupId) {
        const auto found = std::ranges::find_if(team.members, [&](const FeudMemberRecord& member) {
            return std::ranges::count(member.lineups, lineupId, &FeudLineupRecord::id) > 0;
        });
        return found == team.members.end() ? nullptr : &*found;
    }
    FeudLineupRecord* FindLineup(std::string_view lineupId) {
        FeudMemberRecord* owner = FindOwner(lineupId);
        return owner ? &*std::ranges::find(owner->lineups, lineupId, &FeudLineupRecord::id) : nullptr;
    }

    void Describe(WireFields& f) {
        f("team", team);
        f("firstJoinTime", firstJoinTime);
        f("lastJoinTime", lastJoinTime);
        f("opponentId", opponentId);
        f("attacks", attacks);
        f("previousTeam", previousTeam);
        f("previousOpponentTeam", previousOpponentTeam);
    }
};

/// Of a player: his line-ups for this feud and the next ones, one list for each slot. They hold the groups of his
/// superstars, whom a promotion does not change. An empty id is an empty place.
struct StoredFeudRoster {
    static constexpr std::string_view stateKey = "feudRoster";
    std::vector<std::vector<std::string>> groupIds;

    void Describe(WireFields& f) { f.InPlace()("groupIds", groupIds); }
};
