#pragma once

#include <algorithm>

#include "net/protocol/FeudRecords.h"

// What the server stores of feuds. It is read and changed through `Feuds`.

/// Of the whole world: the feud that was announced last.
struct StoredFeud {
    static constexpr std::string_view stateKey = "feud";
    FeudRunRecord run;
    /// It is too late to join a team in this run, and the players know it.
    bool isClosed = false;
    /// Up to this Unix second, everything has happened that had to happen in `activeFactions`.
    int64_t playedUntil = 0;
    /// The factions with a team that waits, searches or fights.
    std::vector<std::string> activeFactions;
    /// By the ids of factions and of players. What the cast scores without players is not in it until the feud ends.
    std::map<std::string, int> factionScores;
    std::map<std::string, int> playerScores;
    /// How long each faction has had a team with players, or against one. Then its cast scores only there.
    std::map<std::string, int> busySeconds;

    void Describe(WireFields& f) {
        f("run", run);
        f("isClosed", isClosed);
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
    bool hasPlayerBegun = false;

    void Describe(WireFields& f) {
        f("attackerId", attackerId);
        f("lineupId", lineupId);
        f("targetId", targetId);
        f("endTime", endTime);
        f("hasPlayerBegun", hasPlayerBegun);
    }
};

/// Of a faction. Its team has no members while nobody takes part.
struct StoredFeudTeam {
    static constexpr std::string_view stateKey = "feudTeam";
    /// The names and scores of the faction, and the claims, are worked out when a client asks.
    FeudTeamRecord team;
    int64_t lastJoinTime = 0;
    /// The faction on the other side of the brawl.
    std::string opponentId;
    std::vector<FeudAttack> attacks;
    std::optional<FeudTeamRecord> previousTeam;
    std::optional<FeudTeamRecord> previousOpponentTeam;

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
        f("lastJoinTime", lastJoinTime);
        f("opponentId", opponentId);
        f("attacks", attacks);
        f("previousTeam", previousTeam);
        f("previousOpponentTeam", previousOpponentTeam);
    }
};

/// Of a player: his line-ups for this feud and the next ones, as `FeudStateMessage::roster` has them.
struct StoredFeudRoster {
    static constexpr std::string_view stateKey = "feudRoster";
    std::vector<std::vector<std::string>> groupIds;

    void Describe(WireFields& f) { f("groupIds", groupIds); }
};
