#include "server/events/FactionEvents.h"

#include "modes/events/tables/RBEEventData.h"
#include "server/events/EventRivals.h"
#include "server/factions/Factions.h"

namespace {

/// What the players of a faction have scored in one run of an event.
struct FactionPoints {
    std::string eventId;
    int64_t start = 0;
    int points = 0;

    void Describe(WireFields& f) {
        f("eventId", eventId);
        f("start", start);
        f("points", points);
    }
};

struct StoredFactionPoints {
    static constexpr std::string_view stateKey = "eventPoints";
    std::vector<FactionPoints> runs;

    void Describe(WireFields& f) { f("runs", runs); }
};

/// A player who comes back later than this gets no letter about the run.
constexpr int64_t secondsKept = int64_t{60} * 24 * 60 * 60;
/// So many members whom the server plays reach the last milestone, if they play well.
constexpr int membersToTheTop = 5;

FactionPoints* FindPoints(std::vector<FactionPoints>& runs, const RunningEvent& running) {
    const auto known = std::ranges::find_if(
        runs, [&](const FactionPoints& run) { return run.eventId == running.event->ID && run.start == running.start; });
    return known == runs.end() ? nullptr : &*known;
}

/// What the members whom the server plays have scored.
std::map<std::string, int> ListPointsOfCast(const RunningEvent& running, int topPoints) {
    std::map<std::string, int> points;
    for (const EventStanding& member : ListRivals(running, topPoints / membersToTheTop))
        points[member.userId] = member.score;
    return points;
}

int AddUp(Call& call, const RunningEvent& running, const std::string& factionId,
          const std::map<std::string, int>& pointsOfCast) {
    const FactionPoints* scored = FindPoints(call.State<StoredFactionPoints>(factionId).runs, running);
    int score = scored ? scored->points : 0;
    const StoredFaction* faction = Factions::Of(call).Find(factionId);
    if (!faction) return score;
    for (const std::string& memberId : faction->data.MemberIds) {
        const auto member = pointsOfCast.find(memberId);
        if (member != pointsOfCast.end()) score += member->second;
    }
    return score;
}

}  // namespace

std::string FactionEvents::FindFactionId(Call& call) {
    const StoredFaction* faction = Factions::Of(call).FindOf(call.playerId);
    return faction ? faction->data.ID : "";
}

void FactionEvents::AddPoints(Call& call, const RunningEvent& running, const std::string& factionId, int points) {
    auto& runs = call.State<StoredFactionPoints>(factionId).runs;
    std::erase_if(runs, [&](const FactionPoints& run) { return run.start < running.start - secondsKept; });
    FactionPoints* known = FindPoints(runs, running);
    if (!known) known = &runs.emplace_back(running.event->ID, running.start);
    known->points += points;
}

int FactionEvents::GetScore(Call& call, const RunningEvent& running, const std::string& factionId, int topPoints) {
    return factionId.empty() ? 0 : AddUp(call, running, factionId, ListPointsOfCast(running, topPoints));
}

std::vector<EventStanding> FactionEvents::ListStandings(Call& call, const RunningEvent& running,
                                                        const std::string& factionId, int topPoints) {
    const std::map<std::string, int> pointsOfCast = ListPointsOfCast(running, topPoints);
    std::vector<EventStanding> standings;
    for (const StoredFaction* faction : Factions::Of(call).FindAll()) {
        const AllianceData& data = faction->data;
        standings.push_back({.name = data.Name,
                             .userId = data.ID == factionId ? call.playerId : "",
                             .score = AddUp(call, running, data.ID, pointsOfCast),
                             .allianceId = data.ID,
                             .allianceName = data.Name,
                             .allianceSymbol = data.Symbol});
    }
    std::ranges::stable_sort(standings, std::greater(), &EventStanding::score);
    return standings;
}
