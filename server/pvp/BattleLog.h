#pragma once

#include "net/protocol/TournamentRecords.h"
#include "server/pvp/TournamentTable.h"

struct TournamentTeam;

/// One match as one of its sides sees it.
struct LoggedMatch {
    bool isWon = false;
    bool isDefence = false;
    int64_t time = 0;
    int pointChange = 0;
    /// How this side stands after the match.
    const TournamentPlace& own;
    const TournamentTeam& team;
    const TournamentPlace& opponent;
    const TournamentTeam& opponentTeam;
};

/// A player's last matches, and the attacks that he may still avenge.
class BattleLog {
public:
    void Add(const LoggedMatch& match);
    /// The newest first.
    const std::vector<GRBattleLogEntry>& GetEntries() const { return entries; }

    /// The attack that may be avenged under this id. Null if there is none, or it has been avenged.
    const GRBattleLogEntry* FindRevenge(const std::string& revengeId) const;
    void CloseRevenge(const std::string& revengeId);
    void CloseAllRevenges();

    void Describe(WireFields& f) { f("log", entries); }

private:
    std::vector<GRBattleLogEntry> entries;
};
