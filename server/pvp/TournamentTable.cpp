#include "server/pvp/TournamentTable.h"

#include <cmath>

#include "core/time/ServerClock.h"
#include "modes/pvp/tables/PVPConfigData.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "server/frame/Call.h"
#include "server/players/People.h"
#include "server/profile/StoredPlayer.h"
#include "server/pvp/StoredTournament.h"
#include "server/pvp/TournamentRivals.h"
#include "server/pvp/TournamentTeam.h"

// For a member of the cast, "points" is what his matches against real players have changed.
SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS tournament_places (
        tournament TEXT, player TEXT, points INTEGER NOT NULL DEFAULT 0, shield_end INTEGER NOT NULL DEFAULT 0,
        PRIMARY KEY (tournament, player)))");

bool TournamentPlace::IsShielded() const {
    return shieldEnd > QZUtils::EpochTime();
}

const std::string& TournamentPlace::GetLeagueId() const {
    return PVPLeaderboardDataManager::Instance().GetLeagueFor(points).ID;
}

std::pair<int, int> TournamentPlace::GetDeltas(const TournamentPlace& opponent) const {
    const int most = PVPConfigDataManager::Get().mostPointsAMatch;
    const double winChance = 1 / (1 + std::pow(10, (opponent.points - points) / 400.0));
    const int win = std::max(static_cast<int>(std::lround(most * (1 - winChance))), 1);
    const int loss = std::max(static_cast<int>(std::lround(most * winChance)), 1);
    const int lowest = PVPLeaderboardDataManager::Instance().GetData(0)->RankPointRangeStart;
    return {win, -std::min(loss, std::max(points - lowest, 0))};
}

std::vector<TournamentPlace> TournamentTable::List() const {
    std::vector<TournamentPlace> places;
    for (const CastMember* member : Cast::Instance().GetDatabase())
        places.push_back({member->ID, member->Name,
                          TournamentRivals::GetPoints(*member, tournament, QZUtils::EpochTime()), 0, member});
    for (const Database::Row& row :
         call.db.Run("SELECT player, points, shield_end FROM tournament_places WHERE tournament = ?",
                     {tournament.TournamentID})) {
        const int points = std::stoi(row[1]);
        const int64_t shieldEnd = std::stoll(row[2]);
        if (const auto known = std::ranges::find(places, row[0], &TournamentPlace::id); known != places.end()) {
            known->points += points;
            known->shieldEnd = shieldEnd;
        } else if (const std::optional<Person> person = People::Find(call, row[0])) {
            places.push_back({person->id, person->name, points, shieldEnd});
        }
    }
    std::ranges::stable_sort(places, std::greater(), &TournamentPlace::points);
    return places;
}

std::optional<TournamentPlace> TournamentTable::Find(const std::string& id) const {
    const std::vector<TournamentPlace> places = List();
    const auto found = std::ranges::find(places, id, &TournamentPlace::id);
    return found == places.end() ? std::nullopt : std::optional(*found);
}

int TournamentTable::GetRank(const std::string& id) const {
    const std::vector<TournamentPlace> places = List();
    const auto found = std::ranges::find(places, id, &TournamentPlace::id);
    return found == places.end() ? 0 : static_cast<int>(found - places.begin()) + 1;
}

TournamentTeam TournamentTable::GetDefenders(const TournamentPlace& place, TalentLimits limits) const {
    TournamentTeam team;
    if (place.castMember) {
        for (const WrestlerPtr& wrestler :
             TournamentRivals::BuildTeam(*place.castMember, tournament, place.points, limits))
            team.Add(*wrestler);
        return team;
    }
    team.Add(StoredPlayer::Of(call.For(place.id)), call.State<StoredTournament>(place.id).defence);
    return team;
}

void TournamentTable::Enter(const std::string& playerId, int points) {
    call.db.Run("INSERT OR IGNORE INTO tournament_places (tournament, player, points) VALUES (?, ?, ?)",
                {tournament.TournamentID, playerId, points});
}

void TournamentTable::AddPoints(const std::string& id, int change) {
    Enter(id, 0);
    call.db.Run("UPDATE tournament_places SET points = points + ? WHERE tournament = ? AND player = ?",
                {change, tournament.TournamentID, id});
}

void TournamentTable::Shield(const std::string& id, int64_t end) {
    Enter(id, 0);
    call.db.Run("UPDATE tournament_places SET shield_end = ? WHERE tournament = ? AND player = ?",
                {end, tournament.TournamentID, id});
}
