#pragma once

#include <optional>
#include <string>
#include <vector>

class Call;
class CastMember;
struct PVPTournamentEntry;
struct TournamentTeam;

/// How somebody stands in a tournament.
struct TournamentPlace {
    std::string id;
    std::string name;
    int points = 0;
    /// Nobody can attack him before then, in Unix seconds.
    int64_t shieldEnd = 0;
    /// Null for a real player.
    const CastMember* castMember = nullptr;

    bool IsShielded() const;
    const std::string& GetLeagueId() const;
    /// The points that a win and a defeat against that opponent bring. Nobody falls out of the lowest league.
    std::pair<int, int> GetDeltas(const TournamentPlace& opponent) const;
};

/// How good a team of the cast may be.
struct TalentLimits {
    static constexpr int any = 1'000'000'000;
    int least = 0;
    int most = any;
};

/// The ranking of one tournament: the whole cast, and the real players who have entered.
class TournamentTable {
public:
    TournamentTable(Call& call, const PVPTournamentEntry& tournament) : call(call), tournament(tournament) {}

    /// The best first.
    std::vector<TournamentPlace> List() const;
    std::optional<TournamentPlace> Find(const std::string& id) const;
    /// From 1; 0 for somebody who takes no part.
    int GetRank(const std::string& id) const;
    /// The team that defends for somebody. It is read from what he owns now, so that nobody can send a better one. That
    /// of the cast lies within `limits`.
    TournamentTeam GetDefenders(const TournamentPlace& place, TalentLimits limits = {}) const;

    void Enter(const std::string& playerId, int points);
    void AddPoints(const std::string& id, int change);
    void Shield(const std::string& id, int64_t end);

private:
    Call& call;
    const PVPTournamentEntry& tournament;
};
